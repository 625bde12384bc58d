/*
 * Checks web requests against a small server on the same machine, from redirects and forms to
 * downloads, cancelling and certificates. A test builds a WebRequest, starts it as a WebTransfer
 * and waits until that is done. Serve chooses the answer by the page's name and keeps the request
 * as text, so a test can also look at what was really sent. The later tests check the browser call
 * and the queue that brings completions to the main thread.
 */
#include "engine/web/Web.h"

#include <curl/curl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <functional>
#include <future>
#include <optional>
#include <thread>

#include "engine/Completions.h"
#include "engine/Errors.h"
#include "support/TemporaryFolder.h"
#include "support/TestServer.h"
#include "support/WaitFor.h"

using testing::HasSubstr;

namespace {

// The length is counted from the body, so what is built here is always a whole answer. Extra
// headers must bring their own line ends.
std::string Answer(const std::string& status, const std::string& body, const std::string& headers = "") {
  return "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" +
         headers + "\r\n" + body;
}

// Answers as a small site with a few pages, and remembers the last request.
class WebTest : public testing::Test {
 protected:
  void Serve(TestServer::Client& client) {
    std::string request = client.ReceiveUntil("\r\n\r\n");
    if (request.empty()) return;  // cancelled before it was sent
    size_t length = request.find("Content-Length: ");
    // The body comes after the blank line and has to be read by its length, 16 being the length of
    // the header's name with colon and space. Without this step the tests would not see the form
    // fields.
    if (length != request.npos) request += client.Receive(std::stoul(request.substr(length + 16)));
    {
      // The server's function and the test may run on different threads, so the text is written
      // and read under the lock.
      std::lock_guard lock(_mutex);
      _lastRequest = request;
    }
    // Cuts "GET /moved HTTP/1.1" down to "GET /moved" and then to "/moved".
    std::string page = request.substr(0, request.find(" HTTP"));
    page = page.substr(page.find('/'));
    if (page == "/moved") return client.Send(Answer("302 Found", "", "Location: /page\r\n"));
    if (page == "/away") return client.Send(Answer("302 Found", "", "Location: file:///etc/passwd\r\n"));
    if (page == "/missing") return client.Send(Answer("404 Not Found", "no such page"));
    if (page == "/long") return client.Send(Answer("200 OK", std::string(100000, 'x')));
    // Promises 100 bytes and sends nine, so the client can tell that the answer was cut short.
    if (page == "/short") return client.Send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly this");
    if (page == "/silent") {
      // Never answers. It waits for a byte that does not come, until the client gives up and
      // closes.
      client.Receive(1);
      return;
    }
    client.Send(Answer("200 OK", "a page"));
  }

  WebRequest To(const std::string& page) {
    WebRequest request;
    request.address = "http://127.0.0.1:" + std::to_string(_server.Port()) + page;
    return request;
  }

  WebAnswer Ask(WebRequest request) {
    WebTransfer transfer(std::move(request));
    EXPECT_TRUE(WaitFor([&] { return transfer.IsDone(); }));
    return transfer.Answer();
  }

  std::string LastRequest() {
    std::lock_guard lock(_mutex);
    return _lastRequest;
  }

  std::mutex _mutex;
  std::string _lastRequest;
  // Must stay the last member: its function uses the mutex and the text, so it is made after them
  // and goes before them.
  TestServer _server{[this](TestServer::Client& client) { Serve(client); }};
};

}  // namespace

TEST_F(WebTest, BringsAnswersAndSaysWhyNot) {
  WebAnswer page = Ask(To("/moved"));
  EXPECT_EQ(page.Text(), "a page");
  // After a redirect the answer carries the address where it was found, not the one asked for.
  EXPECT_EQ(page.address, To("/page").address);

  WebAnswer missing = Ask(To("/missing"));
  // An answer with an error status has still arrived, and its body is kept for the caller.
  EXPECT_TRUE(missing.HasArrived());
  EXPECT_EQ(missing.status, 404);
  EXPECT_EQ(missing.Text(), "no such page");

  WebRequest tooLong = To("/long"), silent = To("/silent");
  // One byte less than the page of 100000 has.
  tooLong.maxBytes = 99999;
  silent.timeoutSeconds = 0.1f / kPatienceOfTests;
  // Too long, too slow, cut short, and sent on to an address that is not a web page. None counts
  // as arrived, and the bytes that did come are not handed out.
  for (WebRequest request : {tooLong, silent, To("/short"), To("/away")}) {
    WebAnswer answer = Ask(request);
    EXPECT_FALSE(answer.HasArrived()) << request.address;
    EXPECT_TRUE(answer.body.empty()) << request.address;
  }
  // Refused by the constructor itself, before any transfer begins.
  EXPECT_THROW(WebTransfer(WebRequest{.address = "file:///etc/passwd"}), ArgumentError);
}

TEST_F(WebTest, SendsFormsFilesAndBodies) {
  WebRequest form = To("/form");
  form.headers = {{"Authorization", "Basic abc"}};
  form.fields = {{"name", "Ann & Bob"}, {"age", "7"}};
  Ask(form);
  EXPECT_THAT(LastRequest(), HasSubstr("POST /form"));
  EXPECT_THAT(LastRequest(), HasSubstr("Authorization: Basic abc\r\n"));
  // The blank line in front ties this to the start of the body. Space and ampersand inside a value
  // are encoded, so the one bare ampersand is the separator between the fields.
  EXPECT_THAT(LastRequest(), HasSubstr("\r\n\r\nname=Ann%20%26%20Bob&age=7"));

  TemporaryFolder folder;
  std::string_view world = "the world";
  Folders::ReplaceFile(folder / "world", std::as_bytes(std::span(world)));
  WebRequest upload = To("/upload");
  upload.fields = {{"uploadToken", "123"}};
  // The server is told the given name and not that of the file on the disk, which is "world" here.
  upload.files = {{.field = "file", .name = "game.tar.gz", .contentType = "gzip", .path = folder / "world"}};
  Ask(upload);
  // As soon as there are files, the plain fields travel as parts of their own, unencoded.
  EXPECT_THAT(LastRequest(), HasSubstr("name=\"uploadToken\"\r\n\r\n123\r\n"));
  EXPECT_THAT(LastRequest(),
              HasSubstr("name=\"file\"; filename=\"game.tar.gz\"\r\nContent-Type: gzip\r\n\r\nthe world"));

  WebRequest raw = To("/raw");
  raw.headers = {{"Content-Type", "text/plain"}};
  raw.body = Bytes(3, std::byte('z'));
  Ask(raw);
  EXPECT_THAT(LastRequest(), HasSubstr("Content-Type: text/plain\r\n"));
  // Compares the end of the request, so the body must be there unchanged and with nothing after
  // it.
  EXPECT_TRUE(LastRequest().ends_with("\r\n\r\nzzz"));
}

TEST_F(WebTest, SavesOnlyWholeAnswers) {
  TemporaryFolder folder;
  // A missing page counts as an answer when it is asked for directly, but it must not be saved as
  // if it were the file.
  for (auto [page, isKept] :
       std::vector<std::pair<std::string, bool>>{{"/long", true}, {"/short", false}, {"/missing", false}}) {
    WebRequest request = To(page);
    request.saveTo = folder / "file";
    WebTransfer transfer(request);
    EXPECT_TRUE(WaitFor([&] { return transfer.IsDone(); }));
    EXPECT_EQ(std::filesystem::exists(folder / "file"), isKept) << page;
    if (isKept) {
      EXPECT_EQ(std::filesystem::file_size(folder / "file"), 100000u);
      // Progress is given as a fraction, so a whole file is 1.
      EXPECT_EQ(transfer.Received(), 1);
    }
    std::filesystem::remove(folder / "file");
    // The file itself is removed above. Anything still here would be a leftover of the transfer,
    // under another name.
    EXPECT_TRUE(std::filesystem::is_empty(folder.Path())) << "nothing half lies about after " << page;
  }
}

TEST_F(WebTest, TellsNobodyOfACancelledRequest) {
  bool wasTold = false;
  auto told = [&](const WebAnswer&) { wasTold = true; };
  { WebTransfer forgotten(To("/silent"), told); }
  // The transfer before it was cancelled by going out of scope. This one is cancelled later, when
  // its answer has come but nobody has been told.
  WebTransfer late(To("/page"), told);
  WaitForTheWeb();  // the answer is there, but not delivered yet
  late.Cancel();

  // A full request after the cancelled ones gives any call still on its way the time to show
  // itself.
  WebTransfer next(To("/page"));
  EXPECT_TRUE(WaitFor([&] { return next.IsDone(); }));
  EXPECT_FALSE(wasTold);

  // The object is gone at the end of this line, yet LetGo lets the request finish and tell. The
  // wait below is needed because the callback writes to a local variable.
  WebTransfer(To("/page"), told).LetGo();
  EXPECT_TRUE(WaitFor([&] { return wasTold; }));
}

TEST(Web, OpensWebPagesOnlyInTheBrowser) {
  std::string opened;
  // Puts a recorder in the browser's place, so no real one opens.
  SetBrowser([&](const std::string& address) { opened = address; });
  OpenInBrowser("https://example.org/?a=1&b=$(x)");
  // Signs that mean something to a shell have to arrive exactly as they were given.
  EXPECT_EQ(opened, "https://example.org/?a=1&b=$(x)");
  // Nothing, an address without a host, other schemes, a command line option, and white space
  // within the address.
  for (const char* address :
       {"", "http://", "file:///etc/passwd", "--help", "javascript:alert(1)", "https://a b", "https://a\nb"}) {
    EXPECT_THROW(OpenInBrowser(address), ArgumentError) << address;
  }
  // The recorder refers to a local variable and must not stay behind after the test.
  SetBrowser({});
}

TEST(Completions, ArriveInOrderOnTheMainThread) {
  std::string heard;
  // The thread is joined before anything is delivered, so the two threads never touch the string
  // at the same time.
  std::thread([&] {
    Completions::Post([&] {
      heard += "a";
      Completions::Post([&] { heard += "c"; });
    });
    Completions::Post([] { throw InvalidOperationError("only this one is lost"); });
    Completions::Post([&] { heard += "b"; });
  }).join();
  EXPECT_EQ(heard, "");
  // Runs what was waiting when it began: a, the one that throws, and b, which the exception does
  // not hold up. The c was posted during this delivery and waits for the next.
  Completions::Deliver();
  EXPECT_EQ(heard, "ab");
  Completions::Deliver();
  EXPECT_EQ(heard, "abc");
}

// ---- Certificates ----

// Knows of none, as on a phone. Stands in front of curl's.
curl_version_info_data* curl_version_info(CURLversion) {
  // Static, because the caller uses the pointer after the return. The empty braces set every field
  // to zero, the certificate paths among them.
  static curl_version_info_data phones{};
  return &phones;
}

// Each is a program of its own, since the game reads its assets' place and the certificates only once.
TEST(WebDeathTest, APhoneTrustsTheCertificatesThatShipWithTheGame) {
  constexpr const char* kServer = R"(
import http.server, ssl, subprocess, sys, threading
subprocess.run("openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -subj /CN=site "
               "-addext subjectAltName=IP:127.0.0.1 -keyout key.pem -out certificates.pem".split(), check=True)
context = ssl.create_default_context(ssl.Purpose.CLIENT_AUTH)
context.load_cert_chain("certificates.pem", "key.pem")
server = http.server.HTTPServer(("127.0.0.1", 0), http.server.SimpleHTTPRequestHandler)
server.socket = context.wrap_socket(server.socket, server_side=True)
threading.Thread(target=server.serve_forever, daemon=True).start()
print(server.server_port, file=open("port", "w"))
sys.stdin.read()
)";
  // Runs in the child process of a death test and reports by its exit code: 0 when the page came,
  // 1 when it did not.
  const auto visit = [=](const char* assets) {
    TemporaryFolder site;
    std::ofstream(site / "server.py") << kServer;
    // With exec, Python takes the place of the shell. The pipe opened for writing is the server's
    // standard input, so pclose ends the server and then waits for it.
    FILE* server = popen(("cd " + site.Path().string() + " && exec python3 server.py 2>/dev/null").c_str(), "we");
    std::string port;
    // Retried until a number can be read, since the file may be there before its content is.
    WaitFor([&] { return bool(std::ifstream(site / "port") >> port); });
    setenv("TARNWICK_ASSETS", (site / assets).c_str(), 1);
    WebRequest request;
    // Asks for the file with the port in it, so the right answer is known beforehand.
    request.address = "https://127.0.0.1:" + port + "/port";
    WebTransfer transfer(request);
    WaitFor([&] { return transfer.IsDone(); });
    pclose(server);
    // Leaves at once without running destructors, which is why the server is ended in the line
    // before.
    std::_Exit(transfer.Answer().Text().starts_with(port) ? 0 : 1);
  };
  // Starts the test program afresh for each death test, so nothing that is read only once has been
  // read before the assets' place is set.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(visit("."), testing::ExitedWithCode(0), "");
  // That folder does not exist, so the server's certificate is not found there and the page must
  // not come.
  EXPECT_EXIT(visit("other"), testing::ExitedWithCode(1), "") << "a stranger's";
}
