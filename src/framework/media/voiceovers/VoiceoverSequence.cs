namespace Vorel.Audio.Voiceovers.Assets;

/// <summary>Plays its members in order.</summary>
public class VoiceoverSequence : VoiceoverResourceCollection
{
    [Stored] public bool _isLooping;
    [Stored] public int _currentIndex;

    public bool IsLooping { get => _isLooping; set => _isLooping = value; }

    public int CurrentIndex
    {
        get => _currentIndex;
        set
        {
            if (value < 0 || value >= _voiceovers.Count) return;
            _currentIndex = value;
            CurrentVoiceover = _voiceovers[value];
        }
    }

    public override VoiceoverResource? Current
    {
        get => _currentIndex >= 0 && _currentIndex < _voiceovers.Count ? _voiceovers[_currentIndex] : null;
        set
        {
            if (value != null) CurrentIndex = _voiceovers.FindIndex(it => it == value);
        }
    }

    public VoiceoverResource? First => _voiceovers.Count > 0 ? _voiceovers[0] : null;
    public VoiceoverResource? Last => _voiceovers.Count > 0 ? _voiceovers[^1] : null;
    public bool IsCurrentFirst => Current == First;
    public bool IsCurrentLast => Current == Last;

    public override VoiceoverResource? GetNextVoiceover() => GetNextItem(_voiceovers, _currentIndex, _isLooping);
    public override VoiceoverResource? GetPreviousVoiceover() => GetPreviousItem(_voiceovers, _currentIndex, _isLooping);

    public static T? GetNextItem<T>(IReadOnlyList<T?>? list, int index, bool isLooping) where T : class
    {
        if (list is null || list.Count == 0 || index >= list.Count) return null;
        int next = isLooping ? (index + 1) % list.Count : index + 1;
        return next >= 0 && next < list.Count ? list[next] : null;
    }

    public static T? GetPreviousItem<T>(IReadOnlyList<T?>? list, int index, bool isLooping) where T : class
    {
        if (list is null || list.Count == 0 || index < 0) return null;
        int previous = index == 0 && isLooping ? list.Count - 1 : index - 1;
        return previous >= 0 && previous < list.Count ? list[previous] : null;
    }

    public override Sound? GetAudioClip()
    {
        if (CurrentVoiceover == null) CurrentVoiceover = Current;
        return Current?.AudioClip;
    }

    public override float GetPlaybackDuration() => Current?.PlaybackDuration ?? 0;

    public override void Reset()
    {
        base.Reset();
        CurrentIndex = 0;
    }

    public override void OnStarted() { }
    public override void OnEnded() { }

    public override bool Equals(object? obj) => obj is VoiceoverSequence other && base.Equals(obj) && IsLooping == other.IsLooping;
    public override int GetHashCode() => CombineHash(base.GetHashCode(), IsLooping.GetHashCode());
}
