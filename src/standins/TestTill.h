// The stand-in for billing, a till at which nothing is charged: the player chooses how each purchase ends. Like a
// phone's it keeps open receipts by itself, in the file `till.txt` of the data folder.
#pragma once

#include "engine/Handle.h"
#include "services/platform/IBilling.h"
#include "standins/PhoneWindow.h"

class TestTill : public IBilling, public Tracked {
 public:
  void Start(std::vector<Product> products, std::function<void(bool isReady)> done) override;
  std::optional<std::string> PriceText(const std::string& productId) const override;
  void Purchase(const std::string& productId, std::function<void(Outcome)> done) override;
  std::vector<Receipt> OpenReceipts() const override { return _receipts; }
  bool Finish(const std::string& token) override;

 private:
  const Product* Find(const std::string& productId) const;
  bool Keep(std::vector<Receipt> receipts);

  std::vector<Product> _products;
  std::vector<Receipt> _receipts;
};

class TestTillWnd : public PhoneWindow {
 public:
  TestTillWnd(IBilling::Product product, std::function<void(IBilling::Outcome)> done)
      : _product(std::move(product)), _done(std::move(done)) {}

  void OnBack() override { Answer(IBilling::Outcome::Cancelled); }

 private:
  void Build(Ui ui) override;
  void Answer(IBilling::Outcome outcome) { End(std::bind(_done, outcome)); }

  IBilling::Product _product;
  std::function<void(IBilling::Outcome)> _done;
};
