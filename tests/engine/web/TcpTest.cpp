/*
 * Checks TCP connections against small servers on the same machine, each run by a function that
 * plays the other side. Reading ends with a length of zero, both when the other side has finished
 * and when the own side closes. What takes too long ends in an exception, and the limits are kept
 * short so that the tests need not wait.
 */
#include "engine/web/Tcp.h"

#include <gtest/gtest.h>

#include <string_view>
#include <thread>
#include <vector>

#include "engine/Errors.h"
#include "engine/Patience.h"
#include "support/TestServer.h"
#include "support/WaitFor.h"

using namespace std::chrono_literals;

TEST(TcpConnection, CarriesBytesBothWays) {
  TestServer server([](TestServer::Client& client) { client.Send(client.Receive(5) + "!"); });
  TcpConnection connection("localhost", server.Port());
  EXPECT_EQ(connection.Address(), "127.0.0.1");
  connection.Write(std::as_bytes(std::span("hello", 5)));
  std::string answer;
  // Smaller than the answer of six bytes, so it takes at least two reads to collect it.
  std::byte buffer[4];
  while (size_t length = connection.Read(buffer)) answer.append(reinterpret_cast<char*>(buffer), length);
  EXPECT_EQ(answer, "hello!");
}

TEST(TcpConnection, WakesABlockedReadWhenItCloses) {
  // Waits for a byte that is never sent, so that the reader has nothing to receive until Close.
  TestServer server([](TestServer::Client& client) { client.Receive(1); });
  TcpConnection connection("127.0.0.1", server.Port());
  std::thread reader([&] {
    std::byte buffer[4];
    EXPECT_EQ(connection.Read(buffer), 0u);
  });
  // Gives the reader time to block. Without it Close might come before the read has begun.
  std::this_thread::sleep_for(20ms);
  connection.Close();
  reader.join();
}

TEST(TcpConnection, GivesUpOnThoseWhoDoNotAnswer) {
  EXPECT_THROW(TcpConnection("", 1), ArgumentError);
  EXPECT_THROW(TcpConnection("127.0.0.1", 1), IoError);
  EXPECT_THROW(TcpConnection("no-such-host.invalid", 1, {.connect = 300ms / kPatienceOfTests}), Error);

  // A full queue of connections that nobody accepts.
  TestServer server(TestServer::Deaf{});
  TcpConnection deaf("127.0.0.1", server.Port(), {.send = 100ms / kPatienceOfTests});
  Patience::Factor = 1;
  // Keeps the connections open: those that the system queued must hold their places until the
  // queue is full and the next attempt times out.
  std::vector<std::unique_ptr<TcpConnection>> waiting;
  auto start = std::chrono::steady_clock::now();
  EXPECT_THROW(
      {
        for (int i = 0; i < 10; ++i) {
          waiting.push_back(std::make_unique<TcpConnection>("127.0.0.1", server.Port(), TcpLimits{.connect = 200ms}));
        }
      },
      TimeoutError);
  EXPECT_LT(std::chrono::steady_clock::now() - start, 100s) << "the system itself tries for two minutes";

  std::vector<std::byte> much(1 << 20);
  EXPECT_THROW(
      {
        for (int i = 0; i < 100; ++i) deaf.Write(much);
      },
      TimeoutError);
}
