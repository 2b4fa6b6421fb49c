namespace Vorel.Audio.Voiceovers.Assets;

/// <summary>A list of lines, one of which is current.</summary>
public abstract class VoiceoverResourceCollection : VoiceoverResource
{
    [Stored] public List<VoiceoverResource?> _voiceovers = [];
    public VoiceoverResource? CurrentVoiceover;

    public virtual List<VoiceoverResource?> Voiceovers { get => _voiceovers; set => _voiceovers = value; }
    public virtual VoiceoverResource? Current { get => CurrentVoiceover; set => CurrentVoiceover = value; }
    public virtual VoiceoverResource? Next => GetNextVoiceover();
    public virtual VoiceoverResource? Previous => GetPreviousVoiceover();

    public abstract VoiceoverResource? GetNextVoiceover();
    public abstract VoiceoverResource? GetPreviousVoiceover();

    /// <summary>Uses the length of the current member, because the members differ.</summary>
    public override float GetPlaybackDuration()
    {
        if (_playbackDuration != 0) return _playbackDuration;
        if (CurrentVoiceover == null) _ = AudioClip;
        return CurrentVoiceover?.PlaybackDuration ?? 0;
    }

    public override void Reset()
    {
        CurrentVoiceover = null;
        foreach (var member in _voiceovers) member?.Reset();
    }

    public override bool Equals(object? obj)
    {
        if (obj is not VoiceoverResourceCollection other || !base.Equals(obj)) return false;
        if (_voiceovers is null || other._voiceovers is null || _voiceovers.Count != other._voiceovers.Count) return false;
        for (int i = 0; i < _voiceovers.Count; i++)
            if (_voiceovers[i] != other._voiceovers[i]) return false;
        return true;
    }

    public override int GetHashCode()
    {
        int hash = base.GetHashCode();
        foreach (var member in _voiceovers) hash = CombineHash(hash, member?.GetHashCode() ?? 0);
        return hash;
    }
}
