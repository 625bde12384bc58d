#include "standins/TestTill.h"

#include <algorithm>

#include "engine/Completions.h"

using Outcome = IBilling::Outcome;

namespace {

constexpr float kWidth = 760;  // for three buttons

std::string PriceOf(const IBilling::Product& product) {
  return fmt::format("${:.2f}", product.price);
}

}  // namespace

void TestTill::Start(std::vector<Product> products, std::function<void(bool)> done) {
  _products = std::move(products);
  Completions::Post(std::bind(std::move(done), true));
}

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
  PhoneWindow::Open<TestTillWnd>(*product, std::move(done));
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
