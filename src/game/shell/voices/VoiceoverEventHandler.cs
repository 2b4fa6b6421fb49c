using System.Collections;
using Vorel.Audio.Voiceovers;
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Patterns.Observer;

namespace Velmora;

/// <summary>Answers a screen's events with voice lines. The screen knows nothing about recordings,
/// and the callbacks run even if there is no line.</summary>
public abstract class VoiceoverEventHandler : SubjectObserver
{
    public const string PARAMETER_EVENT_KEY = "EVENT_KEY", PARAMETER_EVENT_OBJECT = "EVENT_OBJECT";
    public const string PARAMETER_ON_START = "ON_START", PARAMETER_ON_END = "ON_END";
    public const string PATH_SINGLE_VOICEOVER = "Voiceovers/", PATH_VOICEOVER_COLLECTION = "VoiceoverCollections/";

    static int expensivePageCount;
    static VoiceoverEventHandler() => PlayerStatics.OnReset(() => expensivePageCount = 0);
    int? expensivePageIndex;

    /// <summary>Builds the notification with which a subject requests a line.</summary>
    public static Dictionary<string, object?> BuildParameters(string? eventKey, object? eventObject = null,
        Action<VoiceoverResource?>? onStart = null, Action<VoiceoverResource?>? onEnd = null)
    {
        var parameters = new Dictionary<string, object?> { [PARAMETER_EVENT_KEY] = eventKey };
        if (eventObject is not null) parameters[PARAMETER_EVENT_OBJECT] = eventObject;
        if (onStart is not null) parameters[PARAMETER_ON_START] = onStart;
        if (onEnd is not null) parameters[PARAMETER_ON_END] = onEnd;
        return parameters;
    }

    /// <summary>Registers early, as screens may request a line before their first frame.</summary>
    protected override void OnCreated() => RegisterSubjectsList();

    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        if (args is not Dictionary<string, object?> parameters) return;
        HandleEventKey(parameters.GetValueOrDefault(PARAMETER_EVENT_KEY) as string, parameters.GetValueOrDefault(PARAMETER_EVENT_OBJECT),
            parameters.GetValueOrDefault(PARAMETER_ON_START) as Action<VoiceoverResource?>,
            parameters.GetValueOrDefault(PARAMETER_ON_END) as Action<VoiceoverResource?>);
    }

    /// <summary>Unknown keys are ignored. For a known key without a line, say "", so that the callbacks run.</summary>
    protected abstract void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd);

    public static VoiceoverResource? GetVoiceoverResource(string voiceoverKey)
    {
        if (string.IsNullOrEmpty(voiceoverKey)) return null;
        return Resources.Load<VoiceoverResource>(PATH_SINGLE_VOICEOVER + voiceoverKey) ?? GetVoiceoverResourceCollection(voiceoverKey);
    }

    public static VoiceoverResource? GetVoiceoverResourceCollection(string voiceoverKey) =>
        Resources.Load<VoiceoverResource>(PATH_VOICEOVER_COLLECTION + voiceoverKey);

    public static void PlayVO(VoiceoverResource? resource, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        if (resource != null)
        {
            VoiceoverManager.Instance.Play(resource, onStart, onEnd);
            return;
        }
        onStart?.Invoke(null);
        onEnd?.Invoke(null);
    }

    protected static void Say(string voiceoverKey, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        var resource = GetVoiceoverResource(voiceoverKey);
        if (resource == null && voiceoverKey.Length > 0) Log.Warning($"No voice line for \"{voiceoverKey}\"");
        PlayVO(resource, onStart, onEnd);
    }

    /// <summary>Makes an automatic hint increasingly rare: it is said the first, second, fourth and eighth time, and so on.</summary>
    protected static string WithBackoff(int count, string voiceoverKey) => int.IsPow2(count) ? voiceoverKey : "";

    /// <summary>Varies a frequent line after each ride: besides KEY, the table has KEY_2, KEY_3 and so on.</summary>
    protected static string GetVariant(string voiceoverKey) => GetVariant(voiceoverKey, CustomSaveManager.Instance.RunNumber);

    public static string GetVariant(string voiceoverKey, int index)
    {
        int variantCount = 1;
        while (GetVoiceoverResource($"{voiceoverKey}_{variantCount + 1}") != null) variantCount++;
        return index % variantCount == 0 ? voiceoverKey : $"{voiceoverKey}_{index % variantCount + 1}";
    }

    /// <summary>Children tap everything that is for sale, so each page that is too expensive says so in different words.</summary>
    protected void SayTooExpensive(Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        Input.Debounce();                                                                   // a double click would restart the line
        Say(GetVariant(VoiceoverResourcesData.TOO_FEW_EMBERS, expensivePageIndex ??= expensivePageCount++), onStart, onEnd);
    }

    protected static eCharacterId? HorseOf(object? eventObject) => eventObject switch
    {
        eCharacterId horse => horse,
        string name => eCharacterId.ALL.Find(horse => horse.Value == name),
        _ => null,
    };

    protected static object? GetEntry(object? table, string key) => (table as IDictionary)?[key];
}
