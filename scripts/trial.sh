#!/usr/bin/env bash
# Tests an archive of ./pack as a parent would use it, without .NET and this repository: unpack, ride, quit, start again.
# Progress must be kept, and no asset may be generated again.
#   scripts/trial.sh linux      in a minimal Debian with the libraries of a desktop; needs root, debootstrap and xvfb
#   scripts/trial.sh windows    under Wine; needs wine, wine64 and xvfb
set -euo pipefail
cd "$(dirname "$0")/.."
[ -n "${TRIAL:-}" ] || TRIAL=$$ exec xvfb-run -a -s "-screen 0 1280x800x24 -ac" scripts/trial.sh "$@"
trial=$PWD/artifacts/trial log=$trial/${1:-}.log
say() { printf '%s\n' "$*" >&2; }
mkdir -p "$trial"

case ${1:-} in
  linux)
    home=$trial/debian/home/parent
    if [ ! -e "$trial/debian/ready" ]; then
      say "Installing a minimal Debian ..."
      rm -rf "$trial/debian"
      debootstrap --variant=minbase --include=libx11-6,libxext6,libxcursor1,libxi6,libxrandr2,libgl1,libegl1,libgl1-mesa-dri,libssl3 bookworm "$trial/debian" >"$log" ||
        { tail "$log" >&2; exit 1; }
      chroot "$trial/debian" useradd --create-home parent
      touch "$trial/debian/ready"
    fi
    rm -rf "$home"/{Velmora,.local,.cache}
    tar -C "$home" -xzf artifacts/pack/velmora-*-linux-x64.tar.gz
    play() {
      unshare --mount sh -c "mount --bind /proc '$trial/debian/proc' && mount --bind /dev '$trial/debian/dev' &&
        exec chroot '$trial/debian' su parent -c 'cd; DISPLAY=$DISPLAY Velmora/velmora --size 1280x720 --script $1'"
    } ;;
  windows)
    home=$trial/windows
    rm -rf "$home"
    mkdir "$home"
    unzip -q artifacts/pack/velmora-*-win-x64.zip -d "$home"
    [ "$(cd "$home/Velmora" && echo *)" = "licenses.txt program readme.txt velmora.exe" ] || { say "Unexpected files in the archive: players should see a single program to double-click."; exit 1; }
    export WINEPREFIX=$home/wine WINEDEBUG=-all SDL_AUDIODRIVER=dummy
    export SDL_XINPUT_ENABLED=0                           # a thread of wine can outlive this library and crash at exit, behind a message box that nobody closes
    export DOTNET_EnableWriteXorExecute=0 DOTNET_gcConcurrent=0 DOTNET_TieredCompilation=0      # needed by wine, not by Windows
    wineboot --init >"$log" 2>&1
    play() { (cd "$home" && wine Velmora/velmora.exe --size 1280x720 --script "$1"); } ;;
  *) sed -n '2,5s/^# *//p' "$0"; exit 2 ;;
esac

printf '%s\n' 'go MAIN_MENU' 'mount LILY EVERBLOOM_WOODS' 'ride 15' 'end won' 'ride 25' 'print earned' 'shot first.png' >"$home/evening.txt"
printf '%s\n' 'go MAIN_MENU' 'print earned' 'wait 5' 'shot again.png' >"$home/morning.txt"
chmod a+w "$home"                                        # for the screenshots
begin=$SECONDS
first=$(play evening.txt | tr -d '\r' | grep ' embers, ')
say "First run, $((SECONDS - begin)) s: $first"
begin=$SECONDS
again=$(play morning.txt | tr -d '\r' | grep ' embers, ')
say "Second run, $((SECONDS - begin)) s: $again"
made=$(find "$home" -name baked -prune -o -regex '.*/[0-9a-f]*\.\(text\|picture\|shape\)' -print)
[ -z "$made" ] || say "These assets are in the archive, but were generated again:" "$made"
[ -z "$made" ] && [ "$first" = "$again" ] && [ "$first" != "0 embers, 0 flowers, 0 trophies" ]
