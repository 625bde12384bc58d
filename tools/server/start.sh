# How ./play starts tarnwick-server. Both functions take the program and the documents, which may be empty.

serverFolder=${XDG_DATA_HOME:-${HOME:-.}/.local/share}/tarnwick/server

is_listening() { (exec 3<>/dev/tcp/127.0.0.1/7443) 2>/dev/null; }

# Waits until the server of that process has written its line into the log, and shows the log when it ends instead.
await_server() {
  until grep -qs '^listening:' "$2"; do
    if ! kill -0 "$1" 2>/dev/null; then
      echo "The server did not start: $(cat "$2")"
      return 1
    fi
    sleep 0.05
  done
}

# Finds the server of this machine, or starts it. Each game holds a shared lock on descriptor 9 for as long as it
# lives; whoever started the server waits behind them for the whole lock, and then ends it.
share_local_server() {
  local log=$serverFolder/log.txt
  mkdir -p "$serverFolder" && exec 9>"$serverFolder/games.lock" || return
  if ! flock --shared --nonblock 9; then
    echo "The last server is still ending. Waiting for it."
    flock --shared --wait 30 9 || return
  fi
  (
    flock 8 # one start at a time
    if is_listening; then
      [ -z "$2" ] || echo "A server is running already, and keeps its own documents."
      exit 0
    fi
    : >"$log"
    # In a session of its own: Ctrl+C in this terminal ends only this game.
    local server
    server=$(setsid bash -c '
      "$1" --data "$2" --documents "$3" >>"$2/log.txt" 2>&1 &
      echo $!
      exec >/dev/null 9>"$2/games.lock"
      server=$!
      flock 9
      jobs -pr | grep -qx $server && kill $server
      wait' server "$1" "$serverFolder" "${2:-quiet}" </dev/null 2>/dev/null 8>&- 9>&- &)
    await_server "$server" "$log"
  ) 8>"$serverFolder/start.lock"
}

# Starts it on all addresses, for as long as this shell lives.
serve_friends() {
  local log=$serverFolder/log.txt address
  if is_listening; then
    echo "A server is running here already. Close the games that use it, then try again."
    return 1
  fi
  mkdir -p "$serverFolder" && : >"$log"
  "$1" --listen 0.0.0.0 --data "$serverFolder" --documents "${2:-quiet}" >>"$log" 2>&1 &
  trap "kill $! 2>/dev/null || true" EXIT
  await_server $! "$log" || return
  echo "Your friends type:"
  for address in $(hostname -I 2>/dev/null | tr ' ' '\n' | grep -v : || hostname); do
    echo "  ./play --server $address"
  done
}
