// Long sounds that are started and stopped by a tag. See LoopPlayer.

namespace Vorel.Audio;

public sealed partial class AudioManager
{
    readonly LoopPlayer loops;

    public Dictionary<string, LoopingSFX> LoopingSFXs => loops.All;
    public bool IsPausedLoopingSFX { get => loops.IsPaused; set => loops.IsPaused = value; }

    public void PlayLoopingSFX(string sfxTag, string path, float volume) => PlayLoopingSFX(sfxTag, path, volume, true);
    public void PlayLoopingSFX(string sfxTag, string path, float volume, bool fadeIn) => PlayLoopingSFX(sfxTag, FindSFX(path), volume, fadeIn);
    public void PlayLoopingSFX(string sfxTag, Sound? loopClip, float volume, bool fadeIn) => PlayLoopingSFX(sfxTag, null, loopClip, null, volume, fadeIn);

    public void PlayLoopingSFX(string sfxTag, string? beginPath, string? loopPath, string? endPath, float volume, bool fadeIn) =>
        PlayLoopingSFX(sfxTag, FindSFX(beginPath), FindSFX(loopPath), FindSFX(endPath), volume, fadeIn);

    public void PlayLoopingSFX(string sfxTag, Sound? beginClip, Sound? loopClip, Sound? endClip, float volume, bool fadeIn)
    {
        if (loopClip != null) loops.Play(sfxTag, beginClip, loopClip, endClip, volume, fadeIn);
    }

    public void StopLoopingSFX(string sfxTag, bool fadeOut) => loops.Stop(sfxTag, fadeOut);
    public void RemoveLoopingSFX(string sfxTag) => loops.Remove(sfxTag);
    public IEnumerator RemoveLoopingSFXObject(object[] arg) => loops.RemoveWhenOver((string)arg[0]);
    public bool IsLoopingSFXPlaying(string sfxName) => loops.All.ContainsKey(sfxName);

    /// <summary>False while the sound fades out or plays its end: callers that need it again must restart it.</summary>
    public bool IsLoopingSFXOn(string sfxTag) => loops.IsOn(sfxTag);

    public void PauseLoopingSFX(string sfxTag) => loops.All.GetValueOrDefault(sfxTag)?.Pause();
    public void ResumeLoopingSFX(string sfxTag) => loops.All.GetValueOrDefault(sfxTag)?.Resume();
    public void PauseAllLoopingSFX() => loops.PauseAll();
    public void ResumeAllLoopingSFX() => loops.ResumeAll();
    public void PlayAllLoopingSFX() => loops.ResumeAll();
    public void StopAllLoopingSFX() => loops.RemoveAll();
    public void RemoveAllLoopingSFX() => loops.RemoveAll();
    public void StartLoopingSFXCoroutine(string sfxTag, IEnumerator routine) => loops.StartCoroutine(sfxTag, routine);
    public void StopLoopingSFXCoroutine(string sfxTag) => loops.StopCoroutine(sfxTag);
    public void StopAllLoopingSFXCoroutines() => loops.StopCoroutines();
    public void RemoveLoopingSFXCoroutine(string sfxTag) => loops.RemoveCoroutine(sfxTag);

    public void RemoveLoopingSFXCoroutine(AudioFadeParams fadeParams)
    {
        if (!string.IsNullOrEmpty(fadeParams.Tag)) loops.RemoveCoroutine(fadeParams.Tag);
    }
}
