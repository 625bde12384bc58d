/*
 * Turns a mail into SMTP text and hands it to curl on the thread that moves all jobs. SendMail
 * checks account and addresses at once, so bad ones throw at the caller, then passes on a maker
 * with its own copies. The MailJob built from it feeds curl through OnRead, picks the form of the
 * recipient from the server's replies in OnReply, and reports through End, which posts `done` to
 * Completions.
 */
#include "engine/web/Mail.h"

#include <fmt/chrono.h>
#include <fmt/format.h>
#include <idn2.h>
#include <strings.h>

#include <algorithm>
#include <ctime>
#include <random>
#include <span>
#include <utility>

#include "engine/Completions.h"
#include "engine/Errors.h"
#include "engine/Patience.h"
#include "engine/platform/Crypto.h"
#include "engine/web/CurlJob.h"

namespace {

constexpr long kMailSeconds = 100;

// ---- The text that is sent. Subject and body go as Base64, so that nothing in them means anything to a server ----

// Lines of whole characters, each between `before` and `after`.
std::string InBase64(std::string_view text, std::string_view before, std::string_view after, size_t bytesInLine) {
  std::string lines;
  // Runs at least once, so an empty subject still yields a line and the CRLF that Letter relies on
  // before the next header.
  do {
    // Steps back from a cut inside a UTF-8 character: of 20 two-byte characters, 40 bytes, a limit
    // of 39 takes 38 and leaves 2 for the next line.
    size_t length = std::min(bytesInLine, text.size());
    while (length > 1 && length < text.size() && (text[length] & 0xc0) == 0x80) length--;
    lines += fmt::format("{}{}{}\r\n", before, Crypto::ToBase64(std::as_bytes(std::span(text.data(), length))), after);
    text.remove_prefix(length);
  } while (!text.empty());
  return lines;
}

// Encoded as a whole and cut afterwards, so a character may span two lines: 60 bytes become 80
// characters, in lines of 76 and 4. An empty text gives no line.
std::string Body(std::string_view text) {
  constexpr size_t kLine = 76;
  const std::string all = Crypto::ToBase64(std::as_bytes(std::span(text)));
  std::string lines;
  for (size_t i = 0; i < all.size(); i += kLine) lines += all.substr(i, kLine) + "\r\n";
  return lines;
}

std::string Letter(const Mail& mail) {
  // 39 bytes make 52 Base64 characters without padding. With 13 around them and "Subject:" in
  // front, the first line has 73. The leading space of each further line marks it as a
  // continuation of the header.
  constexpr size_t kSubjectLine = 39;
  const std::time_t now = std::time(nullptr);
  // Both addresses must have passed ToPlainAddress: the Message-ID takes the sender from its "@"
  // on, and a line break in an address would start a new header.
  return fmt::format(
      "Date: {:%a, %d %b %Y %H:%M:%S} +0000\r\nMessage-ID: <{}.{}{}>\r\nFrom: <{}>\r\nTo: <{}>\r\nSubject:{}"
      "MIME-Version: 1.0\r\nContent-Type: text/plain; charset=utf-8\r\nContent-Transfer-Encoding: base64\r\n\r\n{}",
      fmt::gmtime(now), now, std::random_device()(), mail.from.substr(mail.from.rfind('@')), mail.from, mail.to,
      InBase64(mail.subject, " =?utf-8?B?", "?=", kSubjectLine), Body(mail.body));
}

// Older curls close whatever they are given with ">", so the last parameter is one that ends so.
std::string WithNotices(const std::string& address) {
  std::string original;
  for (unsigned char byte : address) {
    const bool isPlain = byte > ' ' && byte < 127 && byte != '+' && byte != '=';
    original += isPlain ? std::string(1, char(byte)) : fmt::format("+{:02X}", byte);
  }
  return fmt::format("<{}> NOTIFY=SUCCESS,FAILURE ORCPT=rfc822;<{}>", address, original);
}

// ---- One mail, on the thread that moves them ----

class MailJob : public CurlJob {
 public:
  using Done = std::function<void(const std::string& error)>;

  MailJob(const MailAccount& account, const Mail& mail, Done done)
      : _letter(Letter(mail)), _to("<" + mail.to + ">"), _toWithNotices(WithNotices(mail.to)), _done(std::move(done)) {
    Set(CURLOPT_URL, fmt::format("smtp://{}:{}/localhost", account.host, account.port).c_str());  // we greet as that
    Set(CURLOPT_PROTOCOLS_STR, "smtp");
    Set(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    // The base class may have set a certificate blob. It and the system's folder are unset, so
    // that the file alone counts.
    if (!account.trustedFile.empty()) {
      Set(CURLOPT_CAINFO, account.trustedFile.c_str());
      Set(CURLOPT_CAPATH, static_cast<const char*>(nullptr));
      Set(CURLOPT_CAINFO_BLOB, static_cast<curl_blob*>(nullptr));
    }
    Set(CURLOPT_USERNAME, account.user.c_str());
    Set(CURLOPT_PASSWORD, account.password.c_str());
    // Each mail gets a connection of its own. OnReply needs that: on a reused one the server would
    // not list its offers again.
    Set(CURLOPT_FRESH_CONNECT, 1L);
    Set(CURLOPT_FORBID_REUSE, 1L);
    Set(CURLOPT_TIMEOUT, Patience::Stretch(kMailSeconds));
    Set(CURLOPT_MAIL_FROM, ("<" + mail.from + ">").c_str());
    // Curl copies the strings it is given but not this list, so the list is a member and OnReply
    // can still change it.
    Set(CURLOPT_MAIL_RCPT, &_recipient);
    Set(CURLOPT_HEADERFUNCTION, &MailJob::OnReply);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_UPLOAD, 1L);
    Set(CURLOPT_READFUNCTION, &MailJob::OnRead);
    Set(CURLOPT_READDATA, this);
  }
  ~MailJob() override { CleanUp(); }

  void End(CURLcode result) override {
    if (!_done) return;
    const std::string error = result == CURLE_OK ? "" : curl_easy_strerror(result);
    // Runs on the mover's thread. The job is destroyed soon after, so the posted call owns both
    // the callback and the text.
    Completions::Post([done = std::move(_done), error] { done(error); });
  }

 private:
  // A server that does not offer notices refuses a mail that asks for them. Its offers come before curl reads the
  // recipient; those before the "220" that answers STARTTLS do not count.
  static size_t OnReply(char* data, size_t, size_t length, void* self) {
    MailJob& job = *static_cast<MailJob*>(self);
    const std::string_view line(data, length);
    if (line.starts_with("220")) job._recipient.data = job._to.data();
    // Matches "250-DSN" and "250 DSN" in any case. The "\r" in the comparison keeps out longer
    // words that begin alike; eight bytes are the least that holds all this.
    const bool offersNotices = line.starts_with("250") && length > 7 && strncasecmp(data + 4, "DSN\r", 4) == 0;
    if (offersNotices) job._recipient.data = job._toWithNotices.data();
    return length;
  }

  // Hands out the letter piece by piece. Once it is used up the result is 0, which tells curl that
  // the upload is complete.
  static size_t OnRead(char* buffer, size_t, size_t room, void* self) {
    std::string& letter = static_cast<MailJob*>(self)->_letter;
    const size_t length = letter.copy(buffer, room);
    letter.erase(0, length);
    return length;
  }

  std::string _letter;  // what is not sent yet
  std::string _to, _toWithNotices;
  // Starts with the plain recipient. It must stay declared after `_to`, whose buffer it points
  // into.
  curl_slist _recipient{_to.data(), nullptr};
  Done _done;
};

std::string CheckedAddress(const char* role, std::string_view address) {
  const std::optional<std::string> plain = ToPlainAddress(address);
  if (!plain) throw ArgumentError(role, fmt::format("The mail has no usable {}", role));
  return *plain;
}

}  // namespace

void SendMail(const MailAccount& account, const Mail& mail, std::function<void(const std::string& error)> done) {
  if (account.host.empty() || account.password.empty()) throw ArgumentError("account", "No mail account is set");
  const Mail plain{CheckedAddress("sender", mail.from), CheckedAddress("recipient", mail.to), mail.subject, mail.body};
  CurlJob::Start([account, plain, done = std::move(done)] { return std::make_unique<MailJob>(account, plain, done); });
}

std::optional<std::string> ToPlainAddress(std::string_view address) {
  const size_t at = address.rfind('@');
  const auto isControl = [](unsigned char byte) { return byte < ' ' || byte == 127; };
  if (at == address.npos || at + 1 == address.size() || std::ranges::any_of(address, isControl)) return {};
  char* domain = nullptr;
  const int flags = IDN2_NFC_INPUT | IDN2_NONTRANSITIONAL;
  if (idn2_to_ascii_8z(std::string(address.substr(at + 1)).c_str(), &domain, flags) != IDN2_OK) return {};
  const std::unique_ptr<char, void (*)(void*)> owner(domain, idn2_free);
  return std::string(address.substr(0, at + 1)) + domain;
}
