// The rules of parental control, and its mails to the parent, which go through the account that OnlineSettings name.
//
//   if (!co_await ParentalControl::SendConfirmationCode(email)) co_await Tell(kNotSent);
#pragma once

#include <string>
#include <string_view>

#include "core/settings/Constants.h"
#include "engine/scene/Answer.h"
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

// These answer whether the mail server has taken it. Why it has not is logged, without the mail's text.
Answer<bool> SendEmail(const Mail& message);
// Draws four digits, which from now on are the only ConfirmEmailCode.
Answer<bool> SendConfirmationCode(const std::string& email);
Answer<bool> SendPasswordToEmail();  // to the registered address

inline constexpr std::string_view kNotSent = "ParentalControl_NOT_SENT";  // the term that says so

}  // namespace ParentalControl
