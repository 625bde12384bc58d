/*
 * Judges passwords and mail addresses, and sends the confirmation code and the forgotten password.
 * An address is first made plain, then split at its last "@", and each side is tested by its own
 * rules. Both mails pass through MailTo to SendEmail, which turns any failure into the answer
 * false, so callers need only await a bool.
 */
#include "windows/options/ParentalControl.h"

#include <algorithm>
#include <random>
#include <vector>

#include "core/log/SLogger.h"
#include "core/settings/OnlineSettings.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/StringUtils.h"
#include "engine/Errors.h"

namespace {

constexpr size_t kShortestPassword = 4;

// ---- What an address looks like ----

bool IsDigit(char character) {
  return character >= '0' && character <= '9';
}

bool IsLetterOrDigit(char character) {
  return IsDigit(character) || (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z');
}

// Begins with a letter or digit, and goes on with those and the others.
bool IsWord(std::string_view text, std::string_view others) {
  const auto isAllowed = [others](char character) {
    return IsLetterOrDigit(character) || others.find(character) != others.npos;
  };
  return !text.empty() && IsLetterOrDigit(text.front()) && std::ranges::all_of(text, isAllowed);
}

// Keeps empty pieces: "a..b" gives "a", "" and "b", and an empty text gives one empty piece, so
// the result always has a last element. The pieces are views into the caller's text, which must
// outlive them.
std::vector<std::string_view> BetweenDots(std::string_view text) {
  std::vector<std::string_view> pieces;
  for (size_t dot; (dot = text.find('.')) != text.npos; text.remove_prefix(dot + 1))
    pieces.push_back(text.substr(0, dot));
  pieces.push_back(text);
  return pieces;
}

bool IsMailbox(std::string text) {
  // The size test refuses a pair of quotes with nothing between, and the last test refuses a
  // closing quote that is escaped.
  if (text.starts_with('"')) return text.size() > 2 && text.ends_with('"') && !text.ends_with("\\\"");
  const auto isOfAnotherScript = [](char character) { return static_cast<unsigned char>(character) > 127; };
  // Each byte above 127 becomes "_", so a two-byte letter in the middle turns into "__" and
  // passes. At either end it is refused, as "_" is neither letter nor digit. The parameter is a
  // copy for this reason.
  std::ranges::replace_if(text, isOfAnotherScript, '_');  // allowed wherever that is
  return IsWord(text, ".-!#$%&'*+/=?^`{}|~_") && IsLetterOrDigit(text.back()) && text.find("..") == text.npos;
}

bool IsAddressInBrackets(std::string_view text) {
  // The size is tested first because front and back need a character, and the size less 2 below
  // must not wrap around.
  if (text.size() < 2 || text.front() != '[' || text.back() != ']') return false;
  const std::vector<std::string_view> numbers = BetweenDots(text.substr(1, text.size() - 2));
  return numbers.size() == 4 && std::ranges::all_of(numbers, [](std::string_view number) {
           return !number.empty() && number.size() <= 3 && std::ranges::all_of(number, IsDigit);
         });
}

bool IsDomainName(std::string_view text) {
  const std::vector<std::string_view> labels = BetweenDots(text);
  const std::string_view last = labels.back();
  // IsWord refuses an empty label, and so two dots in a row or one at the end. "mail.example"
  // passes; "mail.e" fails, as the last label needs 2 to 24 characters.
  return labels.size() > 1 && std::ranges::all_of(labels, [](std::string_view label) { return IsWord(label, "-_"); }) &&
         last.size() >= 2 && last.size() <= 24 && IsWord(last, "-") && IsLetterOrDigit(last.back());
}

// ---- The game's account ----

MailAccount GamesAccount() {
  using namespace OnlineSettings;
  // std::stoi throws when the port is no number, so this must be called inside the try of
  // SendEmail.
  return {.host = Get(OnlineSettings::Mail),
          .port = std::stoi(Get(MailPort)),
          .user = Get(MailUser),
          .password = Get(MailPassword),
          .trustedFile = Get(MailCaFile)};
}

Answer<bool> MailTo(std::string address, const Caption& subject, const Caption& body) {
  return ParentalControl::SendEmail({.from = OnlineSettings::Get(OnlineSettings::MailSender),
                                     .to = std::move(address),
                                     .subject = subject.Text(),
                                     .body = body.Text()});
}

}  // namespace

bool ParentalControl::IsLongEnough(std::string_view password) {
  // Counts UTF-16 units, not bytes: four accented letters may take 8 bytes in UTF-8 but count as
  // 4, while most emoji count as 2 each.
  return StringUtils::ToUtf16(password).size() >= kShortestPassword;
}

bool ParentalControl::IsEmailvalid(std::string_view email) {
  const std::optional<std::string> address = ToPlainAddress(email);
  if (!address) return false;
  // The last "@" is the divider, since a mailbox in quotes may contain one itself.
  const size_t at = address->rfind('@');
  const std::string domain = address->substr(at + 1);
  return IsMailbox(address->substr(0, at)) && (IsAddressInBrackets(domain) || IsDomainName(domain));
}

Answer<bool> ParentalControl::SendConfirmationCode(const std::string& email) {
  static std::mt19937 random{std::random_device()()};
  // Both bounds are included, so there are always four digits and no leading zero.
  const std::string code = std::to_string(std::uniform_int_distribution(1000, 9999)(random));
  // Stored before the mail goes out, so an earlier code is replaced even if the sending fails.
  OptionsStorage::ConfirmEmailCode.Set(code);
  return MailTo(email, Verbatim(PlatformDependentConstants::GameName),
                Marked("{0} {1}", Term("ParentalControl_CONFIRAMTION_CODE"), code));
}

Answer<bool> ParentalControl::SendPasswordToEmail() {
  return MailTo(OptionsStorage::ParentalControlEmail(),
                Term("ParentaControl_EMAIL_SUBJECT", PlatformDependentConstants::GameName),
                Term("ParentaControl_EMAIL_BODY", OptionsStorage::ParentalControlPassword()));
}

Answer<bool> ParentalControl::SendEmail(const Mail& message) {
  // Shared with the callback, which may run after this function has returned.
  const auto outcome = std::make_shared<Question<bool>>();
  // Taken before sending, because the reply can come at once, as it does when an exception is
  // caught below.
  const Answer<bool> answer = outcome->Ask();
  const auto tell = [outcome](const std::string& error) {
    if (!error.empty()) SLogger::Log("No mail is sent: " + error);
    outcome->Reply(error.empty());
  };
  try {
    SendMail(GamesAccount(), message, tell);
  } catch (const std::exception& error) {
    tell(error.what());
  }
  return answer;
}
