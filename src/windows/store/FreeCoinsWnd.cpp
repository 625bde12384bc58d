/*
 * Lists the store's free offers and runs the one that is clicked. The click leads to GetFreeCoins,
 * directly or after AskForAccount has got a text from the player, and the page stays loading until
 * the manager reports a gain or a failure. A gain lists the offers anew; a failure makes the page
 * ready and may ask for the account again.
 */
#include "windows/store/FreeCoinsWnd.h"

#include "net/Multiplayer.h"
#include "windows/store/OfferParts.h"

void FreeCoinsItemView::OnCreated() {
  const Control<UIButtonAdv> row = Ui(Object()).Height(Theme::OfferRow).Padding({Theme::Padding, Theme::SmallGap});
  row.Gap(Theme::Padding);
  row.Icon("Icon", _item.Id, Theme::OfferRow - Theme::Padding);
  row["Caption"].Set(NameOf(_item)).MoveToEnd();
  AddPriceTag(row, "Reward", Theme::TitleText).Set(Verbatim(GroupedNumber(_item.PurchasedAmount)));
  Listen(row->Clicked, [this] { Clicked.Raise(_item); });
}

void FreeCoinsWnd::Build(Ui ui) {
  _rows = BuildPage(ui, Term("Store_FreeTitle")).content.ScrollColumn("Offers").Inset();
}

void FreeCoinsWnd::OnShown() {
  WalletPage::OnShown();
  ListenWhileShown(_offers.CoinsGained, [this](const FreeCoinsItem&) {
    Multiplayer::Instance().SetUserActive();
    Start(ListOffers());
  });
  ListenWhileShown(_offers.CoinsGainFailed, [this](CoinsGainFailedReason reason) { OnCoinsGainFailed(reason); });
  // The rows of the last visit go at once, since ListOffers may wait for the store before it
  // clears them.
  _rows.Clear();
  Start(ListOffers());
}

void FreeCoinsWnd::OnBack() {
  Acknowledge();
  Hide();
  Closed.Raise();
}

Routine FreeCoinsWnd::ListOffers() {
  if (!_store.IsInitialized()) co_await Next(_store.MarketUpdated);
  co_await NextFrame();  // an offer may have paid inside the click of its row
  // Cleared after the waits, with no further wait until the list is full, so two runs that overlap
  // do not list an offer twice.
  _rows.Clear();
  for (const auto& item : _store.AllItems()) {
    auto* offer = dynamic_cast<FreeCoinsItem*>(item.get());
    // Other kinds of item give null in the cast. An offer that is not consumable leaves the list
    // once it has been bought.
    if (!offer || (!offer->Consumable && _store.Wallet().IsItemAlreadyBought(offer->Id))) continue;
    offer->UpdateInfo();
    const Control<FreeCoinsItemView> row = _rows.RowButton(offer->Id, {}, {}).Add<FreeCoinsItemView>(*offer);
    row->Listen(row->Clicked, [this](const FreeCoinsItem& clicked) { OnOfferClicked(clicked); });
  }
  _rows->ResetPosition();
  SetState(State::Ready);
}

// ---- Running an offer ----

void FreeCoinsWnd::OnOfferClicked(const FreeCoinsItem& item) {
  Acknowledge();
  if (item.ShowInputWnd()) {
    Start(AskForAccount(&item, Computed([&item] { return item.GetInputWndMessage(); })));
    return;
  }
  // Set before the call, because an offer may pay inside it, and the ready state must then come
  // last.
  SetState(State::Loading);
  item.GetFreeCoins("");
}

Routine FreeCoinsWnd::AskForAccount(const FreeCoinsItem* item, Caption title) {
  const Answer<::InputWnd::Entry> answer = InputWnd().Show(std::move(title), {});
  InputWnd().SetFocusOnInput(true);
  // Awaited only now, as the focus has to be set while the window is open.
  const ::InputWnd::Entry entry = co_await answer;
  // Listing the offers again also puts the page back into its ready state.
  if (entry.result != DefaultWnd::Result::LeftButton) co_return void(Start(ListOffers()));
  SetState(State::Loading);
  item->GetFreeCoins(entry.text);
}

void FreeCoinsWnd::OnCoinsGainFailed(CoinsGainFailedReason reason) {
  Multiplayer::Instance().SetUserActive();
  // The page is released before a message or a new question; AskForAccount sets it loading again
  // if the player confirms.
  SetState(State::Ready);
  switch (reason) {
    case CoinsGainFailedReason::NoRewardedAds:
      MessageWnd().Show(Term("Store_REWARDED_VIDEO_PROBLEM_TITLE"), Term("Store_NO_REWARDED_ADS"));
      break;
    case CoinsGainFailedReason::ProblemToVisitWebSite:
      MessageWnd().Show({}, Term("Store_TRY_AGAIN_LATER"));
      break;
    case CoinsGainFailedReason::CheckTweetProblem:
      AskAgain("Store_CHECK_TWITTER_FAILED_MESSAGE");
      break;
    case CoinsGainFailedReason::CheckTwitterFollowProblem:
      AskAgain("Store_CHECK_TWITTER_FOLLOW_FAILED_MESSAGE");
      break;
    case CoinsGainFailedReason::FBFailed:
    case CoinsGainFailedReason::RewardedDidNotFinish:
      break;
  }
}

void FreeCoinsWnd::AskAgain(const char* title) {
  if (!_offers.CurrentItem()) return;
  Start(AskForAccount(_offers.CurrentItem(), Term(title)));
  // Must follow the showing of the window, which AskForAccount does with an empty text before its
  // first wait.
  InputWnd().SetPrevText();
}
