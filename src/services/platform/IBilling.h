// In-app purchases: the billing service (the till) of the phone's store, where coin packs are paid with real money.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

class IBilling {
 public:
  struct Product {
    std::string id;    // under which the store sells it
    std::string name;  // what the game calls it, and what it asks for it: for a till without a catalogue of its own
    float price = 0;
  };
  enum class Outcome { Bought, Failed, Cancelled };
  // A purchase that was paid, until the game has delivered it.
  struct Receipt {
    std::string token;  // no other purchase ever has the same
    std::string productId;
  };

  virtual ~IBilling() = default;

  virtual void Start(std::vector<Product> products, std::function<void(bool isReady)> done) = 0;

  // Once it is ready: the price in the player's currency, or nothing for a product that is not on offer.
  virtual std::optional<std::string> PriceText(const std::string& productId) const = 0;

  // Asks the player. `done` is called once; a product that is not on offer fails. What was bought has an open receipt
  // by then, which outlasts the program.
  virtual void Purchase(const std::string& productId, std::function<void(Outcome)> done) = 0;

  // Once it is ready: also those of earlier runs.
  virtual std::vector<Receipt> OpenReceipts() const = 0;
  // What the receipt has paid is delivered, and on the disk. False when the till could not note that: it stays open.
  virtual bool Finish(const std::string& token) = 0;
};
