using System.Collections;
using Vorel.Audio.Voiceovers;
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Patterns.Observer;

namespace Velmora;

/// <summary>Answers the events of a screen with spoken lines. The screen knows nothing of recordings,
/// and whoever waits for the end of a line never waits in vain.</summary>
public abstract class VoiceoverEventHandler : SubjectObserver
{
    public const string PARAMETER_EVENT_KEY = "EVENT_KEY", PARAMETER_EVENT_OBJECT = "EVENT_OBJECT";
    public const string PARAMETER_ON_START = "ON_START", PARAMETER_ON_END = "ON_END";
    public const string PATH_SINGLE_VOICEOVER = "Voiceovers/", PATH_VOICEOVER_COLLECTION = "VoiceoverCollections/";

    static int dearPages;
    static VoiceoverEventHandler() => Memory.OnNextChild(() => dearPages = 0);
    int? dearPage;

    /// <summary>What a subject tells its observers to have something said.</summary>
    public static Dictionary<string, object?> BuildParameters(string? eventKey, object? eventObject = null,
        Action<VoiceoverResource?>? onStart = null, Action<VoiceoverResource?>? onEnd = null)
    {
        var parameters = new Dictionary<string, object?> { [PARAMETER_EVENT_KEY] = eventKey };
        if (eventObject is not null) parameters[PARAMETER_EVENT_OBJECT] = eventObject;
        if (onStart is not null) parameters[PARAMETER_ON_START] = onStart;
        if (onEnd is not null) parameters[PARAMETER_ON_END] = onEnd;
        return parameters;
    }

    /// <summary>Screens may have something to say before their first frame.</summary>
    protected override void OnCreated() => RegisterSubjectsList();

    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        if (args is not Dictionary<string, object?> parameters) return;
        HandleEventKey(parameters.GetValueOrDefault(PARAMETER_EVENT_KEY) as string, parameters.GetValueOrDefault(PARAMETER_EVENT_OBJECT),
            parameters.GetValueOrDefault(PARAMETER_ON_START) as Action<VoiceoverResource?>,
            parameters.GetValueOrDefault(PARAMETER_ON_END) as Action<VoiceoverResource?>);
    }

    /// <summary>An unknown key is ignored; a known one that has nothing to say says "", so that the callbacks run.</summary>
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
        if (resource == null && voiceoverKey.Length > 0) Log.Warning($"Nothing is recorded for \"{voiceoverKey}\"");
        PlayVO(resource, onStart, onEnd);
    }

    /// <summary>A hint that comes by itself grows rarer: it is said the first time, the second, the fourth, the eighth.</summary>
    protected static string EverRarer(int time, string voiceoverKey) => int.IsPow2(time) ? voiceoverKey : "";

    /// <summary>What comes often is said in other words after each ride: beside KEY the table has KEY_2, KEY_3 and so on.</summary>
    protected static string InOtherWords(string voiceoverKey) => InOtherWords(voiceoverKey, CustomSaveManager.Instance.RunNumber);

    public static string InOtherWords(string voiceoverKey, int time)
    {
        int ways = 1;
        while (GetVoiceoverResource($"{voiceoverKey}_{ways + 1}") != null) ways++;
        return time % ways == 0 ? voiceoverKey : $"{voiceoverKey}_{time % ways + 1}";
    }

    /// <summary>Small hands tap everything that is for sale: each page that is too dear says so in other words.</summary>
    protected void SayTooDear(Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        Input.Answered();                                                                   // a double click would begin it anew
        Say(InOtherWords(VoiceoverResourcesData.TOO_FEW_EMBERS, dearPage ??= dearPages++), onStart, onEnd);
    }

    protected static eCharacterId? HorseOf(object? eventObject) => eventObject switch
    {
        eCharacterId horse => horse,
        string name => eCharacterId.ALL.Find(horse => horse.Value == name),
        _ => null,
    };

    protected static object? Entry(object? table, string key) => (table as IDictionary)?[key];
}
