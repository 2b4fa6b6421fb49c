using Vorel.Configurations.Filtering;
using Vorel.Debugging;
using Vorel.Json;
using Vorel.Localization.Configurations;
using Vorel.Settings.Help.JSON;

namespace Vorel.Settings.Help.JSON
{
    public sealed class QuestionAnswerPair(Hashtable table)
    {
        public string Question { get; } = table["Question"] as string ?? "";
        public string Answer { get; } = table["Answer"] as string ?? "";
        public List<string> Platforms { get; } = [.. (table["Platforms"] as ArrayList ?? []).OfType<string>().Where(name => name != "")];
    }
}

namespace Vorel.Settings.Help
{
    /// <summary>Questions and answers, given as string table keys.</summary>
    public class HelpConfiguration : FilterableConfiguration
    {
        public static class Platforms
        {
            public const string Amazon = "AMAZON", Android = "ANDROID", GooglePlay = "GOOGLEPLAY", iOS = "IOS", tvOS = "TVOS";
        }

        readonly LocalizedUrl url = new();

        public override string Key => "Help";
        public OrderedDictionary<string, string> HowToPlay { get; private set; } = [];
        public string HelpAndFaqUrl => url.Url;

        public override void LoadFromJsonFile(JsonFile? jsonFile)
        {
            if (jsonFile?.Values is not { } values) return;
            if (values["HelpAndFaqUrl"] is Hashtable map) url.Load(map);
            // skip incomplete entries and those for other platforms
            OrderedDictionary<string, string> all = [];
            foreach (var entry in (values["HowToPlay"] as ArrayList ?? []).OfType<Hashtable>())
            {
                QuestionAnswerPair pair = new(entry);
                if (!pair.Platforms.Contains(Platforms.GooglePlay) && !pair.Platforms.Contains(Platforms.Android) || pair.Question == "" || pair.Answer == "")
                    continue;
                if (!all.TryAdd(pair.Question, pair.Answer))
                    Devorel.LogWarning("VorelSettings", $"Attempted to add the same {pair.Question} twice. Check your Help.json file for conflicts.");
            }
            HowToPlay = all;
        }
    }
}
