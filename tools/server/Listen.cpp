/*
 * Opens, binds and listens in one step; asio's errors, a malformed address included, become an
 * IoError naming address and port.
 */
#include "server/Listen.h"

#include <fmt/format.h>

#include "engine/Errors.h"

using asio::ip::tcp;

tcp::acceptor Listen(asio::io_context& loop, const std::string& address, int port) {
  try {
    return tcp::acceptor(loop, tcp::endpoint(asio::ip::make_address(address), uint16_t(port)));
  } catch (const std::system_error& error) {
    throw IoError(fmt::format("Cannot listen on {}, port {}: {}", address, port, error.code().message()));
  }
}
