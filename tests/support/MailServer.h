// A real SMTP server, aiosmtpd, that takes mail only after STARTTLS and a login. While it exists, OnlineSettings name
// it.
//
//   MailServer server;                          // or with one of the kinds below
//   WaitFor([&] { return server.Visits() == 1; });
//   server.Mails()[0].subject
//
// It ends when its input does, so it never outlives the test.
#pragma once

#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "core/settings/OnlineSettings.h"
#include "engine/Errors.h"
#include "support/WaitFor.h"

// Runs the Python program below in a folder of its own. The two sides share nothing but that
// folder's text files, to which the program appends a line per event, and the pipe whose end stops
// it.
class MailServer {
 public:
  // Passed to the program as its argument. "notices" adds DSN to the offers, and "plain" takes
  // logins without TLS. "untrusted" shows a certificate other than the one in trusted.pem, while
  // "elsewhere" shows the trusted one, made out to another host.
  static constexpr const char *Usual = "usual", *OffersNotices = "notices", *WithoutTls = "plain";
  static constexpr const char *Untrusted = "untrusted", *OfAnotherHost = "elsewhere";  // its certificate

  struct Received {
    std::string from, to;  // of the envelope
    std::string subject, body;
    std::string notices;  // that were asked for
  };

  explicit MailServer(const std::string& kind = Usual) {
    std::string folder = (std::filesystem::temp_directory_path() / "tarnwick-mail-XXXXXX").string();
    // Writes the real name over the X's, so the string has to be its own copy.
    if (!mkdtemp(folder.data())) throw IoError("Cannot make a folder for the mail server");
    _folder = folder;
    std::ofstream(_folder / "server.py") << kProgram;
    // With exec the shell becomes Python, so pclose waits for the server itself. The "e" closes
    // the pipe in other programs started meanwhile, which could otherwise hold the server's input
    // open.
    _input = popen(("cd '" + folder + "' && exec /usr/bin/python3 server.py " + kind + " 2>errors").c_str(), "we");
    // The port is noted once the server listens and its certificates are written, so this line
    // means ready. Each unit of kLongestWait allows 100 pauses of 10 ms. If it throws, the
    // destructor does not run, and the folder stays with its "errors" file.
    for (int patience = int(kLongestWait.count()) * 100; Lines("port").empty(); patience--) {
      if (patience == 0) throw IoError("The mail server did not start, see " + folder);
      usleep(10'000);
    }
    using namespace OnlineSettings;
    Set(OnlineSettings::Mail, "127.0.0.1");
    Set(MailPort, Lines("port")[0]);
    // Sender and password have to match the pair that log_in compares in the program.
    Set(MailSender, "game@tarnwick.example");
    Set(MailPassword, "Harbors8642");
    Set(MailCaFile, _folder / "trusted.pem");
  }
  ~MailServer() {
    // Ends the server's input and waits for it to exit; only then can its folder go, as it may
    // write there until the last.
    pclose(_input);
    using namespace OnlineSettings;
    for (Name name : {OnlineSettings::Mail, MailPort, MailSender, MailPassword, MailCaFile}) Set(name, "");
    std::error_code ignored;
    std::filesystem::remove_all(_folder, ignored);
  }
  MailServer(const MailServer&) = delete;
  MailServer& operator=(const MailServer&) = delete;

  std::vector<Received> Mails() const {
    std::vector<Received> mails;
    for (const std::string& line : Lines("mails")) {
      const std::vector<std::string> parts = nlohmann::json::parse(line);
      // In the order in which handle_DATA lists them; several recipients are joined by commas.
      mails.push_back({parts[0], parts[1], parts[2], parts[3], parts[4]});
    }
    return mails;
  }
  size_t Logins() const { return Lines("logins").size(); }  // right or wrong
  size_t Visits() const { return Lines("visits").size(); }  // connections that have ended

 private:
  std::vector<std::string> Lines(const char* name) const {
    std::ifstream file(_folder / name);
    std::vector<std::string> lines;
    // A last line without its line break reaches the end of the file and is left out, so one that
    // is still being written is not read in half. A file that does not exist yet gives no lines.
    for (std::string line; std::getline(file, line) && !file.eof();) lines.push_back(line);
    return lines;
  }

  // Port 0 lets the system choose a free one, so servers of several tests do not collide. Standard
  // input is read on another thread, since it blocks until the test closes it and the loop has to
  // serve meanwhile. smtp_RCPT cuts NOTIFY and ORCPT off before the library sees the address, and
  // keeps what was asked for the note in "mails"; in the other kinds the words go on unchanged. A
  // visit is noted in a finally, so broken connections count too.
  static constexpr const char* kProgram = R"(
import asyncio, email, email.policy, json, re, ssl, subprocess, sys
from aiosmtpd.smtp import SMTP, AuthResult
kind = sys.argv[1]

def note(name, line):
    with open(name, "a") as file: file.write(f"{line}\n")

def certify(name):
    host = "DNS:elsewhere.example" if kind == "elsewhere" else "IP:127.0.0.1"
    subprocess.run(f"openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -subj /CN={name} "
                   f"-addext subjectAltName={host} -keyout {name}.key -out {name}.pem".split(), check=True)
    context = ssl.create_default_context(ssl.Purpose.CLIENT_AUTH)
    context.load_cert_chain(f"{name}.pem", f"{name}.key")
    return context

def log_in(server, session, envelope, mechanism, given):
    note("logins", mechanism)
    return AuthResult(success=(given.login, given.password) == (b"game@tarnwick.example", b"Harbors8642"), handled=False)

class Postbox:
    async def handle_EHLO(self, server, session, envelope, hostname, offers):
        session.host_name = hostname
        return offers[:-1] + ["250-DSN"] * (kind == "notices") + offers[-1:]

    async def handle_DATA(self, server, session, envelope):
        mail = email.message_from_bytes(envelope.content, policy=email.policy.strict)
        note("mails", json.dumps([envelope.mail_from, ",".join(envelope.rcpt_tos), mail["Subject"], mail.get_content(),
                                  server.notices]))
        return "250 OK"

class Visit(SMTP):
    notices = ""
    async def smtp_RCPT(self, words):
        asked = re.fullmatch(r"(TO:<\S+>) NOTIFY=(\S+)( ORCPT=rfc822;[!-<>-~]+)?", words)
        if asked and kind == "notices": words, self.notices = asked[1], asked[2]
        await super().smtp_RCPT(words)

    async def _handle_client(self):
        try: await super()._handle_client()
        finally: note("visits", "ended")

async def serve():
    context = certify("trusted")
    if kind == "untrusted": context = certify("stranger")
    secure = kind != "plain"
    visit = lambda: Visit(Postbox(), hostname="mail.example", tls_context=context if secure else None,
                          require_starttls=secure, auth_require_tls=secure, auth_required=True, authenticator=log_in)
    loop = asyncio.get_running_loop()
    server = await loop.create_server(visit, "127.0.0.1", 0)
    note("port", server.sockets[0].getsockname()[1])
    await loop.run_in_executor(None, sys.stdin.read)

asyncio.run(serve())
)";

  std::filesystem::path _folder;
  FILE* _input = nullptr;
};
