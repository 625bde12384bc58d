// A web site on this machine with the pages that a test gives it; all others are 404. It keeps what it was asked.
#pragma once

#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "support/TestServer.h"

class ScriptedSite {
 public:
  struct Request {
    std::string path, head, body;
  };

  std::string Address() const { return "http://127.0.0.1:" + std::to_string(_server.Port()); }

  // By a whole address or a path, with its query.
  void Put(std::string path, std::string body, int status = 200) {
    if (path.starts_with(Address())) path.erase(0, Address().size());
    std::lock_guard lock(_mutex);
    _pages[path] = {status, std::move(body)};
  }

  std::vector<Request> Requests() const {
    std::lock_guard lock(_mutex);
    return _requests;
  }

 private:
  struct Page {
    int status = 404;
    std::string body = "Not here";
  };

  void Serve(TestServer::Client& client) {
    Request request{.head = client.ReceiveUntil("\r\n\r\n")};
    if (!request.head.ends_with("\r\n\r\n")) return;
    const size_t path = request.head.find(' ') + 1, length = request.head.find("Content-Length: ");
    request.path = request.head.substr(path, request.head.find(' ', path) - path);
    if (length != std::string::npos) request.body = client.Receive(std::stoul(request.head.substr(length + 16)));

    std::unique_lock lock(_mutex);
    const Page page = _pages[request.path];
    _requests.push_back(std::move(request));
    lock.unlock();
    client.Send("HTTP/1.1 " + std::to_string(page.status) + " Scripted\r\nConnection: close\r\nContent-Length: " +
                std::to_string(page.body.size()) + "\r\n\r\n" + page.body);
  }

  mutable std::mutex _mutex;
  std::map<std::string, Page> _pages;
  std::vector<Request> _requests;
  TestServer _server{[this](TestServer::Client& client) { Serve(client); }};
};
