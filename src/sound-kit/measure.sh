#!/usr/bin/env bash
# Measures the game's sound: the speaking rate of each voice, the loudness of each place, the rhythm of the hooves, and how
# well a speech recognizer understands the lines during a ride. Needs the Debian packages vorbis-tools, pocketsphinx and pocketsphinx-en-us.
#   measure.sh FOLDER [PROGRAM CONTENT]     saves the recordings in FOLDER; PROGRAM and CONTENT select another build
set -euo pipefail
here=$(cd "$(dirname "$0")" && pwd) top=$(cd "$(dirname "$0")/../.." && pwd)
[ $# -gt 0 ] || { sed -n '2,/^set/s/^# //p' "$0"; exit 1; }
{ command -v oggdec && command -v pocketsphinx_continuous; } >/dev/null || { echo "First install these packages: vorbis-tools pocketsphinx pocketsphinx-en-us"; exit 1; }
out=$1 game=${2:-$top/artifacts/bin/App/release/velmora} content=${3:-$top/content}
mkdir -p "$out"
[ $# -gt 1 ] || dotnet build "$top/src/app" -c Release -v quiet -nologo -clp:NoSummary
dotnet build "$here" -c Release -v quiet -nologo -clp:NoSummary
kit="dotnet $top/artifacts/bin/SoundKit/release/SoundKit.dll"

$kit pace "$here/voices.tsv" "$content"

cat > "$out/places.txt" <<END
flowers ALL 1
go MAIN_MENU
wait 45
go STABLE
wait 30
mount LILY
ride 60
end won
wait 20
quit
END
# thirty lines of each speaker, spread evenly over the whole table, ten per ride
{
  echo "flowers ALL 1"
  awk -F'\t' '$2 == "single" && split($4, words, " ") >= 5 { line[$3, n[$3]++] = $1 }
    END { for (i = 0; i < 30; i++) { if (i % 5 == 0) print "mount LILY\nride 6"
          for (who in n) print "ride 8 " line[who, int((i + 0.5) * n[who] / 30)] } }' "$here/voices.tsv"
  echo quit
} > "$out/lines.txt"
for run in places lines; do
  "$game" --offscreen --size 320x180 --fixed 30 --seed 7 --save "$out/save-$run" --record "$out/$run" --script "$out/$run.txt" > "$out/$run.log" 2>&1 || tail -n 3 "$out/$run.log"
  echo "== $run"
  $kit hear "$here/voices.tsv" "$content" "$out/$run"
done
