namespace Vorel.Audio;

/// <summary>The music and ambience of a location.</summary>
public class LocationAudioData : DataAsset
{
    [Stored] public Sound? _gameMusicIntro, _gameMusicLoop;
    [Stored] public float _gameMusicVolume = 1;
    [Stored] public Sound? _ambienceIntro, _ambienceLoop, _ambienceEnd;

    public Sound? GameMusicIntro => _gameMusicIntro;
    public Sound? GameMusicLoop => _gameMusicLoop;
    public float GameMusicVolume => _gameMusicVolume;
    public Sound? AmbienceIntro => _ambienceIntro;
    public Sound? AmbienceLoop => _ambienceLoop;
    public Sound? AmbienceEnd => _ambienceEnd;
}

public interface IAudioService
{
    void LoadLocationAudioData(string locationID);
    void StageLoaded();
    void PlayLoopingSFX(string sfxTag, Sound? beginClip, Sound? loopClip, Sound? endClip, float volume, bool fadeIn);
    void PlayMusic(Sound? audioClip, bool crossFade);
    void PlayMusic(Sound? audioClip, bool crossFade, float volume, bool playOneShot, int timeSamples);
    void PlayRandomSFX(Sound?[] clips, int maxClipCount);
    void PlaySFX(Sound? clip);
    void StopSFX(Sound? clip);
    void StopLoopingSFX(string sfxTag, bool fadeOut);
    void StopMusic(bool fadeOut);
}
