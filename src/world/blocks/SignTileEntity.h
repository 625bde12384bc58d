// The text of a sign.
#pragma once

#include <string>
#include <utility>

#include "engine/Event.h"
#include "world/blocks/TileEntity.h"

class SignTileEntity : public TileEntity {
 public:
  std::string_view Id() const override { return "Sign"; }

  static constexpr size_t MaxTitleBytes = 512;  // more than can be typed; what files and rooms bring beyond is cut off

  const std::string& Title() const { return _title; }
  void SetTitle(std::string title);
  // As it was stored: nobody is told.
  void Restore(std::string title);
  // The text of some sign has changed, or is gone with the sign: then it is empty.
  static Event<const SignTileEntity&>& TitleChanged();

 private:
  std::string _title;
};
