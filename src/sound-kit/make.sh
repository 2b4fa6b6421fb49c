#!/bin/bash
# Makes the sounds of the game anew. Needs Debian's packages:
#   apt-get install fluidsynth fluid-soundfont-gm festival festvox-us-slt-hts htsengine vorbis-tools libttspico-utils
# (the last one is in Debian's part "non-free")
# Usage: make.sh FOLDER          everything (about two minutes)
#        make.sh FOLDER samples  two themes with their speed layers, a jingle, thirty effects, ten spoken lines
set -euo pipefail
here=$(cd "$(dirname "$0")" && pwd)
out=${1:?folder for the sounds}
music=() effects=() voices=()
if [ "${2:-}" = samples ]; then
  music=(VlM_Music_IG_{EverbloomWoods,Desert,LowerDyn,HigherDyn,Transition} VlM_Jingle_CharacterSelected)
  effects=(UI_Fire UI_PanelIn UI_Scroll_1 VlM_MM_HorseForward_{Lily,Oakheart} VlM_MM_ZoomDown Menu_LeavesIn Menu_Unlock
    Fairy_Swoosh Treetop_Firework_1 Stable_Brush Stable_EatCrunchy Stable_MeterFull Stable_ArmorOn Decor_MusicBox Decor_Owl
    Ride_Gallop_{EverbloomWoods,TundraForest,Desert} Ride_Jump_FlowerFields Ride_Petal_1 Ride_Ember_1 Ride_Heart Ride_Neigh_1
    Ride_SonicBoom Ride_Portal Hit_Log Hit_Ice Power_Freeze_Start Payoff_Bloom)
  voices=(SELECT_HORSE_SWIPE FTUX_SWIPE_UP FTUX_08_FEEDING DAILY_BONUS_1 ENDLESS_MODE_HIGH_SCORE
    CHARACTER_NAME_LILY LILY_BIO MAPLE_LEVEL3 DECOR_THORN_03_DESC OUTRO_1)
fi
dotnet build -c Release -v quiet --nologo "$here" --artifacts-path "$out/.kit"
kit="dotnet $out/.kit/bin/SoundKit/release/SoundKit.dll"
$kit music "$here/scores.txt" "$out" ${music[@]+"${music[@]}"}
$kit effects "$here/effects.tsv" "$out" ${effects[@]+"${effects[@]}"}
$kit voices "$here/voices.tsv" "$out" ${voices[@]+"${voices[@]}"}
rm -r "$out/.kit"
