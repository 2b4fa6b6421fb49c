namespace Vorel.Audio.Voiceovers.Assets;

/// <summary>Exhaustive: plays each member once, then nothing until the next reset.</summary>
public enum RandomVoiceoverMode { Default = 0, Exhaustive = 0, PreviousExcluded = 1, PreviousIncluded = 2 }

/// <summary>What is disabled after playing: the whole group, or only the member that was played.</summary>
public enum DisableDurationMode { Default = 0, All = 0, Individual = 1 }

public class RandomVoiceover : VoiceoverResourceCollection
{
    [Stored] public DisableDurationMode _disableMode;
    [Stored] public RandomVoiceoverMode _randomMode;
    readonly List<VoiceoverResource?> _randomPool = [];
    VoiceoverResource? _previousVoiceover;

    // Each scene uses a new copy of the group, which must not start with the last line of the previous copy.
    static readonly Dictionary<string, string> lastPlayed = [];
    static RandomVoiceover() => Statics.OnReset(lastPlayed.Clear);

    public DisableDurationMode DisableMode { get => _disableMode; set => _disableMode = value; }
    public RandomVoiceoverMode RandomMode { get => _randomMode; set => _randomMode = value; }

    protected override void OnCreated() => Refill();

    void Refill()
    {
        _randomPool.Clear();
        _randomPool.AddRange(_voiceovers);
    }

    public override void Reset()
    {
        base.Reset();
        _previousVoiceover = null;
        Refill();
    }

    public override VoiceoverResource? GetNextVoiceover()
    {
        _previousVoiceover = CurrentVoiceover;
        if (_voiceovers.Count == 1) return CurrentVoiceover = _voiceovers[0];
        if (_randomMode != RandomVoiceoverMode.PreviousIncluded)
        {
            RemovePrevious();
            if (_randomMode == RandomVoiceoverMode.PreviousExcluded && _randomPool.Count == 0)
            {
                Refill();
                RemovePrevious();
            }
        }
        if (_randomPool.Count == 0) return null;
        CurrentVoiceover = _randomPool[Rng.Range(0, _randomPool.Count)];
        if (_randomMode == RandomVoiceoverMode.PreviousExcluded && CurrentVoiceover is { } next) lastPlayed[Name] = next.Name;
        return CurrentVoiceover;
    }

    void RemovePrevious()
    {
        string? last = lastPlayed.GetValueOrDefault(Name);
        int index = _previousVoiceover is { } previous ? _randomPool.FindIndex(previous.Equals) : _randomPool.FindIndex(it => it != null && it.Name == last);
        if (index >= 0) _randomPool.RemoveAt(index);
    }

    public override VoiceoverResource? GetPreviousVoiceover() => _previousVoiceover;

    public override Sound? GetAudioClip()
    {
        if (CurrentVoiceover == null) GetNextVoiceover();
        return CurrentVoiceover?.AudioClip;
    }

    public override void OnStarted() => CurrentVoiceover?.OnStarted();
    public override void OnEnded() => CurrentVoiceover?.OnEnded();

    public override bool Equals(object? obj) =>
        obj is RandomVoiceover other && base.Equals(obj) && DisableMode == other.DisableMode && RandomMode == other.RandomMode;

    public override int GetHashCode() => CombineHash(base.GetHashCode(), HashCode.Combine(DisableMode, RandomMode));
}
