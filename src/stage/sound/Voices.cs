using Vorel.Audio.Voiceovers.Assets;
using Vorelworks.Voiceovers.VoiceoverResources;

namespace Velmora.Stage;

/// <summary>All spoken lines, and the groups of which one is said at a time.</summary>
sealed class Voices : StageModule
{
    const string Folder = VoiceoverEventHandler.PATH_SINGLE_VOICEOVER, Groups = VoiceoverEventHandler.PATH_VOICEOVER_COLLECTION;
    const float Breath = 0.3f;                                      // between two lines
    static readonly HashSet<string> ofFairy = [];

    /// <summary>Hers, and not the narrator's.</summary>
    public static bool IsOfFairy(string line) => ofFairy.Contains(line);

    public override void Register(Catalogue catalogue)
    {
        using var table = new StreamReader(typeof(Voices).Assembly.GetManifestResourceStream("voices.tsv")!);
        table.ReadLine();
        while (table.ReadLine()?.Split('\t') is { } row)
        {
            var (key, kind, members, settings) = (row[0], row[1], row[3], row[5]);
            if (row[2] == "fairy") ofFairy.Add(key);
            if (kind == "random group") catalogue.Asset<VoiceoverResource>(Groups + key, () => Random(members, settings));
            else if (kind == "bio group") catalogue.Asset<VoiceoverResource>(Groups + key, () => Story(members, settings));
            else catalogue.Asset<VoiceoverResource>(Folder + key,
                () => Set(settings.Contains("again ") ? DataAsset.Make<Instruction>() : DataAsset.Make<Voiceover>(), settings));
        }
    }

    static RandomVoiceover Random(string members, string settings)
    {
        var group = Set(DataAsset.Make<RandomVoiceover>(), settings);
        group._randomMode = RandomVoiceoverMode.PreviousExcluded;
        group._voiceovers = Members(members);
        return group;
    }

    static BioVoiceoverResource Story(string members, string settings)
    {
        var group = Set(DataAsset.Make<BioVoiceoverResource>(), settings);
        group.m_CharacterId = After(members, "m_CharacterId ");
        group._voiceovers = Members(members);
        return group;
    }

    static List<VoiceoverResource?> Members(string text) =>
        [.. After(text, "members: ").Split(", ").Select(key => Resources.Need<VoiceoverResource>(Folder + key))];

    static string After(string text, string word) => text[(text.IndexOf(word, StringComparison.Ordinal) + word.Length)..].Split(';')[0];

    // Such as "priority 1000, queue, delay 5".
    static T Set<T>(T line, string settings) where T : VoiceoverResource
    {
        line._postPlaybackDelayDuration = Breath;
        foreach (string setting in settings.Split(", "))
        {
            string[] words = setting.Split(' ');
            switch (words[0])
            {
                case "priority": line._priority = (VoiceoverInterruptPriority)int.Parse(words[1]); break;
                case "queue": line._isQueueable = true; break;
                case "forced": line._isForced = true; break;
                case "delay": line._delayDuration = float.Parse(words[1]); break;
                case "again": (line as Instruction)!.m_Again = float.Parse(words[1]); break;
                case "block": line._disableDuration = float.Parse(words[1]); break;
            }
        }
        return line;
    }
}
