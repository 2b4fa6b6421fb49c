using Vorel.Audio;
using Vorel.Pausing;
using Vorel.Types;

namespace Velmora;

/// <summary>The horse's own sounds: hooves on each biome's ground, jumps, slides and pickups.</summary>
public sealed class PlayerSFXController : PausableBehaviour
{
    public const string GALLOP_SFX_FORMAT = "Gallop{0}", BUTT_SLIDE_SFX_TAG = "BUTT_SLIDE_SFX_TAG";

    [Record]
    public sealed class MovementSFX
    {
        [Stored] public Sound? GallopSFX, JumpSFX, LandingSFX, WetGallopSFX, WetJumpSFX, WetLandingSFX;
    }

    [Record] public sealed class StringMovementSFXPair : SerializableKeyValuePair<string, MovementSFX>;
    [Record] public sealed class StringMovementSFXDictionary : TextKeyedDictionary<MovementSFX, StringMovementSFXPair>;

    [Stored] public StringMovementSFXDictionary m_BiomeMovementSFXDictionary = [];
    [Stored] public List<Sound> m_LaneChangeSFX = [], m_PetalCollectSFX = [], m_EmberCollectSFX = [], m_NeighSFX = [], m_PowerupCollectSFX = [],
        m_HeartCollectSFX = [];
    [Stored] public Sound? m_ButtSlideStart, m_ButtSlideLoop, m_ButtSlideEnd;

    public const float StrideTime = 0.525f;                                                // a quarter of the music's bar; the legs follow it too

    readonly PickupMelody petalMelody = new(), emberMelody = new();
    eBiomeId m_CurrentBiomeId = eBiomeId.DESERT;
    string m_CurrentGallopTag = "";

    public CharacterBehaviour? Horse { get; set; }

    /// <summary>False while the horse flies, and once it has run away from the camera.</summary>
    public bool ShouldGallop { get; set; } = true;

    static AudioManager? Audio => AudioManager.Current;

    /// <summary>Progress of the audible stride, 0 to 1; null while no hooves sound.</summary>
    public float? HoofbeatPhase => m_CurrentGallopTag.Length > 0 && Audio is { } audio && audio.LoopingSFXs.TryGetValue(m_CurrentGallopTag, out var hooves)
        && hooves.LoopAudioSource is { IsPlaying: true } loop ? loop.Position / StrideTime % 1 : null;

    public void PlayGallopSFX()
    {
        if (!ShouldGallop || Audio is not { } audio) return;
        eBiomeId biome = FrameUpdateVariables.CurrentBiomeId;
        if (biome == m_CurrentBiomeId && m_CurrentGallopTag.Length > 0 && audio.IsLoopingSFXPlaying(m_CurrentGallopTag)) return;
        StopGallopSFX(false);
        if (biome != m_CurrentBiomeId || m_CurrentGallopTag.Length == 0) m_CurrentGallopTag = GALLOP_SFX_FORMAT.Replace("{0}", biome.Value);
        m_CurrentBiomeId = biome;
        if (!m_BiomeMovementSFXDictionary.TryGetValue(biome.Value, out var sounds)) return;
        audio.PlayLoopingSFX(m_CurrentGallopTag, null, sounds.GallopSFX, null, 1, false);
        if (audio.LoopingSFXs.TryGetValue(m_CurrentGallopTag, out var hooves))
            CustomAudioManager.Current?.SyncToBeat(hooves.LoopAudioSource);
    }

    /// <summary>Fades out the hooves of a horse that runs away.</summary>
    public void FadeOutGallop()
    {
        ShouldGallop = true;
        PlayGallopSFX();
        ShouldGallop = false;
        Audio?.StopLoopingSFX(m_CurrentGallopTag, true);
    }

    public void StopGallopSFX(bool immediate) => StopLoop(m_CurrentGallopTag, immediate);

    public void PlayButtSlideSFX()
    {
        if (Audio is not { } audio || audio.IsLoopingSFXOn(BUTT_SLIDE_SFX_TAG)) return;
        audio.PlayLoopingSFX(BUTT_SLIDE_SFX_TAG, m_ButtSlideStart, m_ButtSlideLoop, m_ButtSlideEnd, 1, false);
        StopGallopSFX(false);
    }

    public void StopButtSlideSFX(bool immediate) => StopLoop(BUTT_SLIDE_SFX_TAG, immediate);

    static void StopLoop(string tag, bool immediate)
    {
        if (immediate) Audio?.RemoveLoopingSFX(tag);
        else Audio?.StopLoopingSFX(tag, false);
    }

    public void PlayJumpSFX() => Audio?.PlaySFX(GroundSFX?.JumpSFX);
    public void PlayLandingSFX() => Audio?.PlaySFX(GroundSFX?.LandingSFX);

    // The first jumps may come before the first gallop.
    eBiomeId GroundBiomeId => m_CurrentGallopTag.Length > 0 ? m_CurrentBiomeId : FrameUpdateVariables.CurrentBiomeId;
    MovementSFX? GroundSFX => m_BiomeMovementSFXDictionary.TryGetValue(GroundBiomeId.Value, out var sounds) ? sounds : null;

    public void PlayLaneChangeSFX() => PlayRandomSFX(m_LaneChangeSFX);
    public void PlayPetalCollectSFX() => Audio?.PlaySFX(petalMelody.Next(m_PetalCollectSFX));
    public void PlayEmberCollectSFX() => Audio?.PlaySFX(emberMelody.Next(m_EmberCollectSFX));
    public void PlayHeartCollectSFX() => PlayRandomSFX(m_HeartCollectSFX);
    public void PlayPowerupCollectSFX() => PlayRandomSFX(m_PowerupCollectSFX);

    public void PlayRandomSFX(List<Sound> clips) => Audio?.PlayRandomSFX(clips);

    /// <summary>Plays the horse's own call, and never two at once.</summary>
    public void PlayNeighSFX()
    {
        if (Horse is { m_Voices.Count: > 0 }) Horse.Speak();
        else PlayRandomSFX(m_NeighSFX);
    }

    /// <summary>The music continues during a pause, so the hooves stop and restart on its beat.</summary>
    protected override void OnPaused() => StopGallopSFX(true);
    protected override void OnResumed() { }

    protected override void OnDestroyed()
    {
        StopGallopSFX(true);
        StopButtSlideSFX(true);
    }
}
