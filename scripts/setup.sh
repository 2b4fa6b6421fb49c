# Sourced by the other scripts: checks what is missing on this machine and installs it.
say() { printf '%s\n' "$*" >&2; }

need_dotnet() {
  command -v dotnet >/dev/null && dotnet --list-sdks | grep -q '^10\.' && return
  say "Velmora needs the .NET 10 SDK. Install the package dotnet-sdk-10.0, then try again."
  exit 1
}

# The game loads these libraries by name at run time, so this looks them up in the same way.
need_libraries() {
  [ "$(uname -s)" = Linux ] && command -v apt-get >/dev/null || return 0
  local list missing="" pair
  list=$(ldconfig -p)
  for pair in libGL.so.1:libgl1 libEGL.so.1:libegl1 libX11.so.6:libx11-6 libXext.so.6:libxext6 libXcursor.so.1:libxcursor1 \
    libXi.so.6:libxi6 libXrandr.so.2:libxrandr2 libXss.so.1:libxss1 libxkbcommon.so.0:libxkbcommon0 libwayland-client.so.0:libwayland-client0 \
    libwayland-egl.so.1:libwayland-egl1 libasound.so.2:libasound2 libpulse.so.0:libpulse0; do
    case "$list" in *"${pair%%:*}"*) ;; *) missing="$missing ${pair##*:}" ;; esac
  done
  { compgen -G '/usr/lib/*/dri/swrast_dri.so' || compgen -G '/usr/lib/*/libgallium*'; } >/dev/null || missing="$missing libgl1-mesa-dri"
  add_packages "$missing" "system libraries for window, graphics and sound"
}

# Arguments: the packages, and what to call them in messages.
add_packages() {
  local missing=$1 root="" answer
  [ -n "$missing" ] || return 0
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || { say "Missing $2:$missing. Install them as root."; return 0; }
    if [ -t 0 ]; then read -rp "Missing $2:$missing. Install them now, with sudo? [Y/n] " answer; fi
    [[ ${answer:-} != [nN]* ]] || return 0
    root=sudo
  fi
  say "Installing $2:$missing"
  # The package libasound2 has another name on newer systems.
  { $root apt-get update -qq && { $root apt-get install -y -qq --no-install-recommends $missing ||
    $root apt-get install -y -qq --no-install-recommends ${missing/libasound2/libasound2t64}; }; } >/dev/null 2>&1 ||
    say "Some of them could not be installed."
}
