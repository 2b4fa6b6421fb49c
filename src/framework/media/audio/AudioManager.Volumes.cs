// Volume and muting of each channel. A muted source keeps playing at volume 0.
namespace Vorel.Audio;

public sealed partial class AudioManager
{
    readonly float _defaultFadeTime = 1, _backgroundMusicVolume = 1, _uiMusicVolume = 1;
    float _fadeTime = 1, _musicVolume = 1, _videoAudioVolume = 1;
    float _sfxVolume = 1, _vosfxVolume = 1, _currentUISFXVolume = 1;
    bool _isMusicMuted, _isSFXMuted, _isVOEnabled = true;
    Action<bool>? _onMusicStatusChanged, _onSFXStatusChanged;

    /// <summary>Adding a handler again moves it to the end.</summary>
    public event Action<bool>? OnMusicStatusChanged
    {
        add => _onMusicStatusChanged = _onMusicStatusChanged - value + value;
        remove => _onMusicStatusChanged -= value;
    }

    public event Action<bool>? OnSFXStatusChanged
    {
        add => _onSFXStatusChanged = _onSFXStatusChanged - value + value;
        remove => _onSFXStatusChanged -= value;
    }

    public float MusicVolume
    {
        get => _musicVolume;
        set
        {
            if (value is >= 0 and <= 1) _musicVolume = _videoAudioVolume = value;
        }
    }

    public float SFXVolume
    {
        get => _sfxVolume;
        set
        {
            if (value is >= 0 and <= 1) _sfxVolume = value;
        }
    }

    public float VOSFXVolume { get => _vosfxVolume; set => _vosfxVolume = Math.Clamp(value, 0, 1); }

    public float FadeTime
    {
        get => _fadeTime;
        set
        {
            if (value > 0) _fadeTime = value;
        }
    }

    /// <summary>These only set the flag. The methods below change what is heard.</summary>
    public bool IsMusicMuted { get => _isMusicMuted; set => _isMusicMuted = value; }
    public bool IsSFXMuted { get => _isSFXMuted; set => _isSFXMuted = value; }
    public bool IsVOEnabled { get => _isVOEnabled; set => _isVOEnabled = value; }

    public void ResetFadeTime() => _fadeTime = _defaultFadeTime;

    public void ResetVolume()
    {
        if (!_isMusicMuted)
        {
            music.SetVolume(MusicVolume);
            SetVolume(_uiMusicAudioSource, _uiMusicVolume);
        }
        if (!_isSFXMuted)
        {
            SetVolume(voice.Source, VOSFXVolume);
            SetVolume(_uisfxAudioSource, SFXVolume);
            SetPoolVolume(SFXVolume);
        }
        SetVolume(_narratorAudioSource, SFXVolume);
        _videoAudioVolume = MusicVolume;
    }

    public void MuteMusic(bool mute)
    {
        if (_isMusicMuted == mute) return;
        _isMusicMuted = mute;
        float volume = mute ? 0 : music.Volume;
        music.SetVolume(volume);
        SetVolume(_uiMusicAudioSource, volume);
        _onMusicStatusChanged?.Invoke(mute);
    }

    public void MuteSFX(bool mute)
    {
        if (_isSFXMuted == mute) return;
        _isSFXMuted = mute;
        SetVolume(voice.Source, mute ? 0 : VOSFXVolume);
        SetVolume(_uisfxAudioSource, mute ? 0 : _currentUISFXVolume);
        SetPoolVolume(mute ? 0 : SFXVolume);
        loops.Mute(mute);
        _onSFXStatusChanged?.Invoke(mute);
    }

    public void EnableVO(bool enable)
    {
        if (_isVOEnabled == enable) return;
        _isVOEnabled = enable;
        if (!enable && IsVOSFXPlaying()) StopVOSFX(false);
        SetVolume(voice.Source, enable ? VOSFXVolume : 0);
    }

    void SetPoolVolume(float volume)
    {
        foreach (var source in _sfxAudioSourceList) SetVolume(source, volume);
    }

    internal static void SetVolume(SoundSource? source, float volume) => source?.Volume = volume;
}
