// Background music by name, with its own volume, and a piece that plays once before a loop.

namespace Vorel.Audio;

public sealed partial class AudioManager
{
    public void PlayBackgroundMusic(string musicName, float aVolume, float aVolumeAdjustmentPercentage)
    {
        if (HasSound(music.First, musicName) || HasSound(music.Second, musicName)) return;
        PlayMusic(musicName, true, aVolumeAdjustmentPercentage is > 0 and <= 1 ? aVolume * aVolumeAdjustmentPercentage : aVolume);
    }

    public void PlayBackgroundMusic(string aMusicName) => PlayBackgroundMusic(aMusicName, _backgroundMusicVolume, 0);

    public void PlayBackgroundMusic(string aMusicName, string aVolumeAdjustmentPercentage) =>
        PlayBackgroundMusic(aMusicName, _backgroundMusicVolume, ParseFloat(aVolumeAdjustmentPercentage));

    static float ParseFloat(string text) => float.Parse(text, CultureInfo.CurrentCulture);

    static bool HasSound(SoundSource? source, string name) => source != null && source.Sound?.Name == name;

    public void ResetBackgroundMusic(string musicName)
    {
        var (first, second) = (MusicAudioSource1?.Sound, MusicAudioSource2?.Sound);
        bool isOther = first != null && first.Name != musicName || second != null && second.Name != musicName;
        if (isOther || first == null && second == null) PlayMusic(musicName, true, _backgroundMusicVolume);
    }

    public void PlayTwoBackgroundMusic(string musicPlayOnce, string musicPlayLoop) =>
        PlayTwo(musicPlayOnce, musicPlayLoop, _backgroundMusicVolume, _backgroundMusicVolume);

    public void PlayTwoBackgroundMusic(string musicPlayOnce, string musicPlayLoop, string volumeMusicOnceStr, string volumeMusicLoopStr) =>
        PlayTwo(musicPlayOnce, musicPlayLoop, ParseFloat(volumeMusicOnceStr), ParseFloat(volumeMusicLoopStr));

    public void PlayTwoBackgroundMusicPercentAdjust(string aMusicPlayOnce,
        string aMusicPlayLoop, string aPercentVolumeMusicOnceStr, string aPercentVolumeMusicLoopStr) =>
        PlayTwo(aMusicPlayOnce, aMusicPlayLoop, ScaleMusicVolume(aPercentVolumeMusicOnceStr), ScaleMusicVolume(aPercentVolumeMusicLoopStr));

    float ScaleMusicVolume(string percent) => string.IsNullOrEmpty(percent) ? _backgroundMusicVolume : _backgroundMusicVolume * ParseFloat(percent);

    void PlayTwo(string once, string loop, float onceVolume, float loopVolume)
    {
        StopNamed(nameof(PlayBackgroundMusicOnceCoroutine));
        RunNamed(nameof(PlayTwoBackgroundMusicCoroutine), PlayTwoBackgroundMusicCoroutine(once, loop, onceVolume, loopVolume));
    }

    public void PlayBackgroundMusicOnce(string musicPlayOnce)
    {
        StopNamed(nameof(PlayTwoBackgroundMusicCoroutine));
        RunNamed(nameof(PlayBackgroundMusicOnceCoroutine), PlayBackgroundMusicOnceCoroutine(musicPlayOnce, _backgroundMusicVolume));
    }

    IEnumerator PlayTwoBackgroundMusicCoroutine(string once, string loop, float onceVolume, float loopVolume)
    {
        if (FindMusic(once) is not { } clip) yield break;
        PlayMusic(clip, true, onceVolume, true, 0);
        yield return Wait.Seconds(clip.Length);

        var source = MusicAudioSource1?.Sound != null ? MusicAudioSource1 : MusicAudioSource2?.Sound != null ? MusicAudioSource2 : null;
        if (HasSound(source, loop)) yield break;
        source?.Stop();
        PlayMusic(loop, true, loopVolume);
    }

    IEnumerator PlayBackgroundMusicOnceCoroutine(string name, float volume)
    {
        PlayMusic(Resources.Load<Sound>(DefaultMusicPath + name), true, volume, true, 0);
        yield return null;
    }
}
