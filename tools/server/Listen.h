#pragma once

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <string>

// Listens when it returns; port 0 picks one. Failures are an IoError.
asio::ip::tcp::acceptor Listen(asio::io_context& loop, const std::string& address, int port);
