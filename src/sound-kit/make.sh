#!/usr/bin/env bash
# Makes sounds of effects.tsv, scores.txt and voices.tsv anew and puts them into content.
#   make.sh NAME ...   these alone, for instance: make.sh Hit_Log
#   make.sh --all      every one of them (some minutes)
# OUT=FOLDER puts them elsewhere. Effects need Debian's package vorbis-tools, the rest these too:
#   fluidsynth fluid-soundfont-gm festival festvox-us-slt-hts htsengine libttspico-utils (the last one is in the part "non-free")
set -euo pipefail
here=$(cd "$(dirname "$0")" && pwd)
[ $# -gt 0 ] || { sed -n '2,/^set/s/^# //p' "$0"; exit 1; }
command -v oggenc >/dev/null || { echo "There is no oggenc: install the package vorbis-tools."; exit 1; }
[ "$1" != --all ] || shift
dotnet build "$here" -c Release -v quiet -nologo -clp:NoSummary
made=""
for table in music:scores.txt effects:effects.tsv voices:voices.tsv; do
  code=0
  dotnet "$here/../../artifacts/bin/SoundKit/release/SoundKit.dll" "${table%:*}" "$here/${table#*:}" "${OUT:-$here/../../content}" "$@" | grep -v '^0 sounds' || code=${PIPESTATUS[0]}
  [ "$code" -le 1 ] || exit "$code"
  [ "$code" = 1 ] || made=yes
done
[ -n "$made" ] || { echo "No table has a sound called $*."; exit 1; }
