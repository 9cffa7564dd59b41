# For script/on-windows, which sets "place".

# Runs a script with Windows' Node.js and what it needs beside it, and ends as that does.
on_windows() {
  mount_system
  open_screen
  start_relay
  rm -rf "$place"/root/.wine/drive_c/users/root/AppData/Local/Temp/*
  # A file, since Node.js under Wine cannot write to a pipe.
  : >"$place/output"
  in_place wineserver --persistent
  tail --pid="$(pgrep wineserver)" --follow /dev/null &
  local server=$!
  in_place sh -c 'cd /vellora && exec wine node.exe "$@"' sh "$@" >"$place/output" 2>&1 </dev/null &
  local node=$! code=0 ended
  tail --pid=$node --lines=+1 --follow "$place/output" &
  local shown=$!
  wait -n -p ended $node $server || code=$?
  # Without its server, all that runs in Wine would wait for good.
  [ "$ended" = $node ] || fail "Wine's server has crashed. Try again, or fewer tests at once."
  wait $shown
  # It still has to write the registry.
  in_place wineserver --kill || true
  in_place wineserver --wait
  return $code
}

# Nothing of this computer's environment gets in, no key or sign-in either.
in_place() {
  chroot "$place" /usr/bin/env -i HOME=/root PATH=/usr/sbin:/usr/bin:/sbin:/bin LANG=C.UTF-8 DEBIAN_FRONTEND=noninteractive \
    DISPLAY="${DISPLAY:-}" WINEDEBUG=-all WINEDLLOVERRIDES=mscoree,mshtml= NODE_SKIP_PLATFORM_CHECK=1 \
    NODE_COMPILE_CACHE='Z:\tmp\compiled' WINEPATH='Z:\programs;Z:\vellora\node_modules\node\bin' NO_COLOR=1 "$@"
}

mount_system() {
  mountpoint -q "$place/proc" || mount -t proc proc "$place/proc"
  mountpoint -q "$place/dev" || mount --rbind /dev "$place/dev"
  mkdir -p /tmp/.X11-unix "$place/tmp/.X11-unix"
  mount --bind /tmp/.X11-unix "$place/tmp/.X11-unix"
}

open_screen() {
  if [ -n "${DISPLAY:-}" ]; then
    [ ! -f "${XAUTHORITY:-}" ] || cp "$XAUTHORITY" "$place/root/.Xauthority"
    return
  fi
  local screen number
  exec {screen}< <(exec Xvfb -screen 0 1400x900x24 -displayfd 1 2>/dev/null)
  read -r number <&"$screen"
  export DISPLAY=:$number
  openbox >/dev/null 2>&1 &
  echo "Its screen is DISPLAY=$DISPLAY."
}

start_relay() {
  local relay
  exec {relay}< <(exec node_modules/.bin/node script/windows-bench/relay.ts "$place")
  read -r <&"$relay"
}
