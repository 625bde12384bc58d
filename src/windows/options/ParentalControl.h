// The rules of parental control, and its mails to the parent. These go in the background through the account that
// OnlineSettings name; the player never learns whether they arrived.
#pragma once

#include <string>
#include <string_view>

#include "core/settings/Constants.h"
#include "engine/web/Mail.h"
#include "ui/Caption.h"

namespace ParentalControl {

// Of all its windows and messages.
inline Caption Title() {
  return Term("ParentaControl_PARENTAL_CONTROL");
}

inline constexpr int LongestPassword = Constants::ParentalControlMaxPasswordLength;
bool IsLongEnough(std::string_view password);

// Before the "@" stands a text in quotes, or one that begins and ends with a letter or digit and has no two dots in a
// row. After it stands an IPv4 address in square brackets, or a name with a dot, in any script.
bool IsEmailvalid(std::string_view email);

// Draws four digits, which from now on are the only ConfirmEmailCode, and mails them.
void SendConfirmationCode(const std::string& email);
// To the registered address, if there is one.
void SendPasswordToEmail();
// What keeps it from starting is logged, without the mail's text.
void SendEmail(const Mail& message);

}  // namespace ParentalControl
