using Vorel.Addressables;
using Vorel.Debugging;

namespace Vorel.Audio;

/// <summary>A spoken clip from the addressable assets, released after it was played.</summary>
public class AddressableAudioClip
{
    Sound? _audioClip;
    string _addressablePath = "";
    float _audioClipTime, _audioDuration;
    bool _isLoaded;

    public Sound? Audio => _audioClip;
    public string Path => _addressablePath;
    public float CurrentTime { get => _audioClipTime; set => _audioClipTime = value; }
    public float Duration => _audioDuration;

    public bool Load(string path)
    {
        try
        {
            _audioClip = SyncAddressables.LoadAsset<Sound>(path);
        }
        catch (Exception)
        {
            Devorel.Log("AddressableVoiceover", $"Voiceover {path} not found");
        }
        if (Audio == null) return false;
        _addressablePath = path;
        _audioDuration = _audioClip!.Length;
        return _isLoaded = true;
    }

    public void Unload()
    {
        if (!_isLoaded || Audio == null) return;
        SyncAddressables.Release(_addressablePath);
        _audioClip = null;
        _isLoaded = false;
        _audioClipTime = _audioDuration = 0;
    }
}
