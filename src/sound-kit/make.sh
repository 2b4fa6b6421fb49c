#!/usr/bin/env bash
# Makes sounds of effects.tsv, scores.txt and voices.tsv anew and puts them into content.
#   make.sh NAME ...   these alone, for instance: make.sh Hit_Log
#   make.sh --all      every one of them (some minutes)
# OUT=FOLDER puts them elsewhere. All need Debian's package vorbis-tools, music also fluidsynth and fluid-soundfont-gm,
# what is said also espeak-ng, rubberband-cli and curl.
set -euo pipefail
here=$(cd "$(dirname "$0")" && pwd) top=$(cd "$(dirname "$0")/../.." && pwd)
[ $# -gt 0 ] || { sed -n '2,/^set/s/^# //p' "$0"; exit 1; }
command -v oggenc >/dev/null || { echo "There is no oggenc: install the package vorbis-tools."; exit 1; }
[ "$1" != --all ] || shift

# The model that speaks and its speakers are too large for the repository: they are fetched once.
need_voice() {
  command -v espeak-ng >/dev/null && command -v rubberband >/dev/null || { echo "Speech needs the packages espeak-ng and rubberband-cli."; exit 1; }
  need_file kokoro.onnx kokoro-v1.0.int8.onnx 6e742170d309016e5891a994e1ce1559c702a2ccd0075e67ef7157974f6406cb
  need_file speakers.npz voices-v1.0.bin bca610b8308e8d99f32e6fe4197e7ec01679264efed0cac9140fe9c29f1fbf7d
}
need_file() {
  local file=$top/artifacts/voices/$1 from=https://github.com/thewh1teagle/kokoro-onnx/releases/download/model-files-v1.0/$2
  [ ! -f "$file" ] || return 0
  echo "Fetching $2, only once ..."
  mkdir -p "${file%/*}"
  curl -fL -o "$file.part" "$from" && sha256sum --status -c <<<"$3  $file.part" && mv "$file.part" "$file" && return
  echo "That failed. Put $from there by hand: $file"
  exit 1
}

tables="music:scores.txt effects:effects.tsv" speaks=false made=""
if [ $# = 0 ] || cut -f1 "$here/voices.tsv" | grep -Fx "$(printf '%s\n' "$@")" >/dev/null; then tables="$tables voices:voices.tsv" speaks=true; fi
dotnet build "$here" -c Release -v quiet -nologo -clp:NoSummary -p:Speaks=$speaks
for table in $tables; do
  case $table in voices:*) need_voice ;; esac
  code=0
  dotnet "$top/artifacts/bin/SoundKit/release/SoundKit.dll" "${table%:*}" "$here/${table#*:}" "${OUT:-$top/content}" "$@" | grep -v '^0 sounds' || code=${PIPESTATUS[0]}
  [ "$code" -le 1 ] || exit "$code"
  [ "$code" = 1 ] || made=yes
done
[ -n "$made" ] || { echo "No table has a sound called $*."; exit 1; }
