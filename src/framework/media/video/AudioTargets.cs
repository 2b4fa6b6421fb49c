// Outputs for the sound of a video.
using Vorel.Audio;

namespace Vorel.Videos;

public enum VideoAudioOutputMode { None = 0, AudioSource = 1, Direct = 2 }

public abstract class AudioTarget : Component
{
    [Stored] public float _volume = 1;
    Action<AudioTarget>? _modified;

    public event Action<AudioTarget>? Modified { add => _modified += value; remove => _modified -= value; }
    public void NotifyModified() => _modified?.Invoke(this);
    public float Volume { get => _volume; set => _volume = value; }

    public abstract VideoAudioOutputMode OutputMode { get; }
    public virtual void OnPlaybackEnded() { }
    public virtual void OnPlaybackPaused() { }
    public virtual void OnPlaybackPositionModified(float ratio) { }
    public virtual void OnPlaybackResumed() { }
    public virtual void OnPlaybackStarted() { }
    public virtual void OnPlaybackStopped() { }
}

public class AudioDeviceTarget : AudioTarget
{
    public override VideoAudioOutputMode OutputMode => VideoAudioOutputMode.Direct;
}

public class AudioSourceTarget : AudioTarget
{
    [Stored] public SoundSource? _audioSource;

    public SoundSource? AudioSource { get => GetAudioSource(); set => _audioSource = value; }
    public virtual SoundSource? GetAudioSource() => _audioSource;
    public override VideoAudioOutputMode OutputMode => VideoAudioOutputMode.AudioSource;

    public override void OnPlaybackStarted() { if (GetAudioSource() is { IsPlaying: false } it) it.Play(); }
    public override void OnPlaybackPaused() => GetAudioSource()?.Pause();
    public override void OnPlaybackResumed() => GetAudioSource()?.Resume();
    public override void OnPlaybackStopped() => GetAudioSource()?.Stop();
    public override void OnPlaybackEnded() => GetAudioSource()?.Stop();

    public override void OnPlaybackPositionModified(float ratio)
    {
        if (GetAudioSource() is { Sound: { } clip } it) it.Position = Math.Clamp(ratio, 0, 1) * clip.Length;
    }
}

/// <summary>Plays through the audio manager, so that muting the music also mutes videos.</summary>
public class AudioManagerTarget : AudioSourceTarget
{
    public const string DebugTag = "Videos";

    public override SoundSource? GetAudioSource() => AudioManager.Instance?.VideoAudioSource;
}
