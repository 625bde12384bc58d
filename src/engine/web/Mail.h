// Mail through an SMTP server, in the background.
//
//   SendMail(account, {.from = "game@example.org", .to = "mum@example.org", .subject = "Hello", .body = "..."},
//            [](const std::string& error) { if (!error.empty()) Complain(); });
//
// Nothing is sent, not even the login, unless STARTTLS works and the server's certificate holds for its name. Notices
// of delivery and of failure are asked for where the server offers them.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

struct MailAccount {
  std::string host;
  int port = 587;
  std::string user, password;
  std::string trustedFile;  // certificates to trust in place of the system's
};

struct Mail {
  std::string from, to;
  std::string subject, body;  // plain text in any script
};

// Throws ArgumentError for an account without host or password, and for what ToPlainAddress refuses. Main thread, where
// `done` is called, too: without an error once the server has taken the mail.
void SendMail(const MailAccount& account, const Mail& mail, std::function<void(const std::string& error)> done = {});

// The address with its domain in ASCII, such as "xn--e1afmkfd.xn--p1ai". Nothing for one without "@", with a control
// character, or with a domain that cannot be written so.
std::optional<std::string> ToPlainAddress(std::string_view address);
