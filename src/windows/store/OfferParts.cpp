/*
 * Builds the pieces that store pages share, and makes captions from numbers and items. The
 * builders return handles, through which the caller fills in texts and pictures.
 */
#include "windows/store/OfferParts.h"

#include <cmath>

Ui AddPriceTag(const Ui& parent, std::string name, float textSize) {
  const Ui tag = parent.Row(std::move(name)).Gap(Theme::SmallGap).Gather(0.5f);
  tag.Icon("Currency", "coins_icon", textSize + Theme::SmallGap);
  tag.Line("Amount").TextSize(textSize).Tint(Theme::Price);
  return tag;
}

Ui AddBadge(const Ui& parent, std::string name) {
  const Ui badge = parent.Row(std::move(name)).Frame("badge").Padding({Theme::Gap, Theme::BadgePadding});
  const Control<UILabelAdvanced> text = badge.Text("Text").TextSize(Theme::SmallText).Centred().Hug();
  text->SetOnLight(false);
  return badge;
}

OfferCard OfferCard::AddTo(const Ui& ui, float pictureHeight) {
  const Ui card = ui.Card().Frame("popup").Gap(Theme::Padding);  // its rim parts it from the page below
  const Ui offer = card.Row("Offer").Gap(Theme::Padding);
  OfferCard parts;
  parts.picture = offer.Layers("Picture").Size({Theme::OfferPicture, pictureHeight});
  parts.picture.Icon("Glow", "glow", Theme::OfferPicture - Theme::Gap);
  const Ui words = offer.Column("Words").Gather(0.5f).Flex();
  parts.name = words.Title("Name").Align(0);
  parts.description = words.Text("Description").Tint(Theme::Dim);
  // Gather(0) replaces the 0.5 from AddPriceTag, in line with the name's alignment of 0.
  parts.price = AddPriceTag(words, "Price", Theme::TitleText).Gather(0);
  parts.buttons = card.Buttons();
  return parts;
}

std::string GroupedNumber(double number) {
  // The sign is set aside so that only digits are grouped. Rounding comes before the test for
  // zero, so 0.4 gives an empty text too.
  const double whole = std::round(std::abs(number));
  if (whole == 0) return "";
  std::string text = fmt::format("{:.0f}", whole);
  // Works from the right: "1234567" gets a comma at 4, then at 1, and becomes "1,234,567". With
  // three digits or fewer the loop does not run.
  for (size_t end = text.size(); end > 3;) text.insert(end -= 3, ",");
  return number < 0 ? "-" + text : text;
}

Caption NameOf(const StoreItem& item) {
  if (item.Type == StoreItemType::SkinPack) return Term("SKIN_" + item.Id);
  // The caption refers to the item, which must outlive it.
  return Computed([&item] { return item.Name(); });
}
