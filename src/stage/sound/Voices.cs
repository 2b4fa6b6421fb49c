using Vorel.Audio.Voiceovers.Assets;
using Vorelworks.Voiceovers.VoiceoverResources;

namespace Velmora.Stage;

/// <summary>All spoken lines, and the groups from which one line is spoken at a time.</summary>
sealed class Voices : StageModule
{
    const string Folder = VoiceoverEventHandler.PATH_SINGLE_VOICEOVER, GroupFolder = VoiceoverEventHandler.PATH_VOICEOVER_COLLECTION;
    const float PostLineDelay = 0.3f;                               // seconds between two lines
    static readonly HashSet<string> fairyLines = [];

    /// <summary>Whether the fairy speaks the line, and not the narrator.</summary>
    public static bool IsFairyLine(string line) => fairyLines.Contains(line);

    public override void Register(AssetRegistry registry)
    {
        using var table = new StreamReader(typeof(Voices).Assembly.GetManifestResourceStream("voices.tsv")!);
        table.ReadLine();
        while (table.ReadLine()?.Split('\t') is { } row)
        {
            var (key, kind, members, settings) = (row[0], row[1], row[3], row[5]);
            if (row[2] == "fairy") fairyLines.Add(key);
            if (kind == "random group") registry.AddAsset<VoiceoverResource>(GroupFolder + key, () => RandomGroup(members, settings));
            else if (kind == "bio group") registry.AddAsset<VoiceoverResource>(GroupFolder + key, () => BioGroup(members, settings));
            else registry.AddAsset<VoiceoverResource>(Folder + key,
                () => ApplySettings(settings.Contains("again ") ? DataAsset.Make<Instruction>() : DataAsset.Make<Voiceover>(), settings));
        }
    }

    static RandomVoiceover RandomGroup(string members, string settings)
    {
        var group = ApplySettings(DataAsset.Make<RandomVoiceover>(), settings);
        group._randomMode = RandomVoiceoverMode.PreviousExcluded;
        group._voiceovers = LoadMembers(members);
        return group;
    }

    static BioVoiceoverResource BioGroup(string members, string settings)
    {
        var group = ApplySettings(DataAsset.Make<BioVoiceoverResource>(), settings);
        group.m_CharacterId = ValueAfter(members, "m_CharacterId ");
        group._voiceovers = LoadMembers(members);
        return group;
    }

    static List<VoiceoverResource?> LoadMembers(string text) =>
        [.. ValueAfter(text, "members: ").Split(", ").Select(key => Resources.LoadRequired<VoiceoverResource>(Folder + key))];

    static string ValueAfter(string text, string word) => text[(text.IndexOf(word, StringComparison.Ordinal) + word.Length)..].Split(';')[0];

    // settings: for example "priority 1000, queue, delay 5".
    static T ApplySettings<T>(T line, string settings) where T : VoiceoverResource
    {
        line._postPlaybackDelayDuration = PostLineDelay;
        foreach (string setting in settings.Split(", "))
        {
            string[] words = setting.Split(' ');
            switch (words[0])
            {
                case "priority": line._priority = (VoiceoverInterruptPriority)int.Parse(words[1]); break;
                case "queue": line._isQueueable = true; break;
                case "forced": line._isForced = true; break;
                case "delay": line._delayDuration = float.Parse(words[1]); break;
                case "again": (line as Instruction)!.m_RepeatDelay = float.Parse(words[1]); break;
                case "block": line._disableDuration = float.Parse(words[1]); break;
            }
        }
        return line;
    }
}
