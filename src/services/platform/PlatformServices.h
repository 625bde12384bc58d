// What a phone does for the game: one small interface for each of its services. A program hands them to
// StartApplication: on a PC the stand-ins, in tests scripted ones.
//
//   PlatformServices::Get().browser->Open(PlatformDependentConstants::RateLink());
//
// They are called on the main thread. Unless an interface says otherwise, callbacks come there too, in a later frame,
// also after a change of scene: whoever hands one over makes sure that it may still be called.
#pragma once

#include <memory>

#include "services/platform/IAdMediation.h"
#include "services/platform/IAnalytics.h"
#include "services/platform/IBilling.h"
#include "services/platform/IBrowser.h"
#include "services/platform/IGallery.h"
#include "services/platform/IPermissions.h"
#include "services/platform/IReachability.h"
#include "services/platform/ISignIn.h"
#include "services/platform/IWindowsStoreAds.h"

struct PlatformServices {
  std::shared_ptr<IBilling> billing;
  std::shared_ptr<IAdMediation> adMediation;
  std::shared_ptr<IWindowsStoreAds> windowsStoreAds;
  std::shared_ptr<IAnalytics> analytics;
  std::shared_ptr<ISignIn> signIn;
  std::shared_ptr<IPermissions> permissions;
  std::shared_ptr<IGallery> gallery;
  std::shared_ptr<IReachability> reachability;
  std::shared_ptr<IBrowser> browser;

  // Those that StartServices was given; none of them is missing. Before that, an InvalidOperationError.
  static const PlatformServices& Get();
  static void Set(PlatformServices services);  // throws MissingArgumentError
};
