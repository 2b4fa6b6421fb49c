#!/usr/bin/env bash
# Generates the sounds of effects.tsv, scores.txt and voices.tsv and writes them to content.
#   make.sh NAME ...   only these, for example: make.sh Hit_Log
#   make.sh --all      all of them (takes some minutes)
# OUT=FOLDER writes them elsewhere. Needs the Debian package vorbis-tools, for music also fluidsynth and fluid-soundfont-gm,
# for speech also espeak-ng, rubberband-cli and curl.
set -euo pipefail
here=$(cd "$(dirname "$0")" && pwd) top=$(cd "$(dirname "$0")/../.." && pwd)
. "$top/scripts/setup.sh"
[ $# -gt 0 ] || { sed -n '2,/^set/s/^# //p' "$0"; exit 1; }
need_dotnet

effects=false music=false speech=false
if [ "$1" = --all ]; then shift; effects=true music=true speech=true; fi
for name; do
  if grep -q "^Audio/SFX/$name"$'\t' "$here/effects.tsv"; then effects=true
  elif grep -q "^score $name " "$here/scores.txt"; then music=true
  elif grep -q "^$name"$'\tsingle\t' "$here/voices.tsv"; then speech=true
  else say "No table has a sound called $name. The columns of the tables are separated by tabs."; exit 1; fi
done

missing=""
need() { command -v "$1" >/dev/null || missing="$missing $2"; }       # program, packages
need oggenc vorbis-tools
if $music; then need fluidsynth "fluidsynth fluid-soundfont-gm"; fi
if $speech; then need espeak-ng espeak-ng; need rubberband rubberband-cli; need curl curl; fi
[ -z "$missing" ] || { say "First install these packages:$missing"; exit 1; }

# The speech model and its voices are too large for the repository, so they are downloaded once.
need_file() {
  local file=$top/artifacts/voices/$1 from=https://github.com/thewh1teagle/kokoro-onnx/releases/download/model-files-v1.0/$2
  [ ! -f "$file" ] || return 0
  say "Downloading $2, only this once ..."
  mkdir -p "${file%/*}"
  curl -fsL --connect-timeout 10 -o "$file.part" "$from" && sha256sum --status -c <<<"$3  $file.part" && mv "$file.part" "$file" && return
  say "The download failed. Download $from yourself and save it as $file."
  exit 1
}
if $speech; then
  need_file kokoro.onnx kokoro-v1.0.int8.onnx 6e742170d309016e5891a994e1ce1559c702a2ccd0075e67ef7157974f6406cb
  need_file speakers.npz voices-v1.0.bin bca610b8308e8d99f32e6fe4197e7ec01679264efed0cac9140fe9c29f1fbf7d
fi

log=$(dotnet build "$here" -c Release -v quiet -nologo -clp:NoSummary -p:IncludeSpeech=$speech) || {
  case $log in *NU1301*) say "NuGet packages of the sound kit are missing. Connect to the internet to download them, only this once." ;; *) say "$log" ;; esac
  exit 1
}
make() { dotnet "$top/artifacts/bin/SoundKit/release/SoundKit.dll" "$1" "$here/$2" "${OUT:-$top/content}" "${@:3}"; }
if $effects; then make effects effects.tsv "$@"; fi
if $music; then make music scores.txt "$@"; fi
if $speech; then make voices voices.tsv "$@"; fi
