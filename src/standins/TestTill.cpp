/*
 * Plays a purchase from the window to the kept receipt. Start takes the products and reads the
 * open receipts; Purchase opens TestTillWnd, and its answer comes back to the till, which writes a
 * receipt for a bought product before it tells the caller. The receipt stays open, also over
 * restarts, until Finish removes it. _receipts mirrors the file, and after Start only Keep changes
 * either.
 */
#include "standins/TestTill.h"

#include <algorithm>
#include <filesystem>
#include <random>
#include <span>
#include <sstream>

#include "engine/Completions.h"
#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/platform/Folders.h"

using Outcome = IBilling::Outcome;

namespace {

constexpr float kWidth = 760;  // for three buttons

std::string PriceOf(const IBilling::Product& product) {
  return fmt::format("${:.2f}", product.price);
}

// ---- The file: a line for each receipt, with its token and its product ----

std::filesystem::path File() {
  return Folders::Persistent() / "till.txt";
}

std::vector<IBilling::Receipt> ReadReceipts() {
  std::vector<IBilling::Receipt> receipts;
  if (!Folders::Exists(File())) return receipts;
  const Bytes content = Folders::ReadFile(File());
  std::istringstream lines(std::string(reinterpret_cast<const char*>(content.data()), content.size()));
  // The token ends at the first blank and the rest of the line is the product id, so an id may
  // contain blanks but a token may not.
  for (IBilling::Receipt receipt; lines >> receipt.token && std::getline(lines >> std::ws, receipt.productId);) {
    receipts.push_back(receipt);
  }
  return receipts;
}

std::string NewToken() {
  std::random_device random;  // the game's own chance may repeat itself from one run to the next
  // Padded to eight digits each, so a token has 16 hex digits and no blanks, as the file requires.
  return fmt::format("{:08x}{:08x}", random(), random());
}

}  // namespace

void TestTill::Start(std::vector<Product> products, std::function<void(bool)> done) {
  _products = std::move(products);
  // If reading throws, _receipts stays as it was and done hears false.
  const bool isReady = RunGuarded([this] { _receipts = ReadReceipts(); });
  Completions::Post(std::bind(std::move(done), isReady));
}

// Writes the file first and takes over the list only when that worked, so after a failure memory
// still agrees with the old file.
bool TestTill::Keep(std::vector<Receipt> receipts) {
  std::string text;
  for (const Receipt& receipt : receipts) text += fmt::format("{} {}\n", receipt.token, receipt.productId);
  try {
    Folders::ReplaceFile(File(), std::as_bytes(std::span(text)));
  } catch (const IoError& error) {
    Log::Error(error.what());
    return false;
  }
  _receipts = std::move(receipts);
  return true;
}

// An unknown token removes nothing and still gives true if the file can be written, so finishing
// twice does no harm.
bool TestTill::Finish(const std::string& token) {
  std::vector<Receipt> receipts = _receipts;
  std::erase_if(receipts, [&](const Receipt& receipt) { return receipt.token == token; });
  return Keep(std::move(receipts));
}

// The pointer leads into _products and holds only until the next Start.
const IBilling::Product* TestTill::Find(const std::string& productId) const {
  const auto product = std::ranges::find(_products, productId, &Product::id);
  return product == _products.end() ? nullptr : &*product;
}

std::optional<std::string> TestTill::PriceText(const std::string& productId) const {
  const Product* product = Find(productId);
  return product ? std::optional(PriceOf(*product)) : std::nullopt;
}

void TestTill::Purchase(const std::string& productId, std::function<void(Outcome)> done) {
  const Product* product = Find(productId);
  if (!product) return Completions::Post(std::bind(std::move(done), Outcome::Failed));
  PhoneWindow::Open<TestTillWnd>(*product, [till = Handle(this), productId, done = std::move(done)](Outcome outcome) {
    if (!till) return;
    std::vector<Receipt> receipts = till->_receipts;
    receipts.push_back({NewToken(), productId});
    // Keep runs only for Bought. If the receipt cannot be written, the purchase counts as failed,
    // as it would be forgotten at the next start. It comes before done, which may already want to
    // finish the receipt.
    const bool isLost = outcome == Outcome::Bought && !till->Keep(std::move(receipts));
    done(isLost ? Outcome::Failed : outcome);
  });
}

void TestTillWnd::Build(Ui ui) {
  const Ui card = ui.Card(kWidth);
  card.Title("Title", Verbatim("Test till: nothing is charged"));
  const Ui product = card.Row("Product").Inset();
  product.Icon("Icon", "coin");
  product.Heading("Name", Verbatim(_product.name));
  product.Line("Price", Verbatim(PriceOf(_product))).Tint(Theme::Accent);
  const Ui buttons = card.Buttons();
  buttons.MainButton("Buy", Verbatim("Buy"), [this] { Answer(Outcome::Bought); });
  buttons.Button("Fail", Verbatim("Fail"), [this] { Answer(Outcome::Failed); });
  buttons.Button("Cancel", Verbatim("Cancel"), [this] { Answer(Outcome::Cancelled); });
}
