using System.Collections;
using System.Text;
using Newtonsoft.Json;
using Vorel.Configurations.Filtering;
using Vorel.Core;
using Vorel.Debugging;
using Vorel.Extensions;
using Vorel.Json;
using Vorel.Localization.Configurations;
using Vorel.Localization.Services;

namespace Vorel.Settings.LocalizedTextFile
{
    /// A long text for each language.
    public abstract class LocalizedTextFileConfiguration : FilterableConfiguration
    {
        const string Tag = "LocalizedTextFileConfiguration", DefaultLanguage = "en", ContentKeyName = "Content";
        readonly Dictionary<string, string> _content = [];

        public abstract string TitleLocalizationKey { get; }
        public string Title => string.IsNullOrEmpty(TitleLocalizationKey) ? "" : CoreServices.Get<ILocalizationService>()?.GetText(TitleLocalizationKey, "") ?? "";
        public string Text => GetLocalizedContent();

        public override void LoadFromJsonFile(JsonFile? jsonFile)
        {
            _content.Clear();
            if (jsonFile == null) return;
            if (jsonFile.Values is not { } values)
            {
                Devorel.LogError(Tag, $"Could not load {Key} from config file.");
                return;
            }
            foreach (DictionaryEntry entry in values)
                if (entry.Value is Hashtable locale) _content[entry.Key.ToString()!] = Lines(locale[ContentKeyName] as ArrayList);
        }

        static string Lines(ArrayList? lines)
        {
            StringBuilder text = new();
            foreach (object? line in lines ?? []) text.Append(line as string).Append('\n');
            return text.ToString();
        }

        public string GetLocalizedContent()
        {
            string? id = CoreServices.Get<ILocalizationService>()?.Locale?.ID;
            if (id == null || !_content.ContainsKey(id))
            {
                Devorel.LogWarning(Tag, $"No localized content found for \"{id}\"; defaulting to \"{DefaultLanguage}\".");
                id = DefaultLanguage;
            }
            if (_content.TryGetValue(id, out string? text)) return text;
            Log.Error("No content found for " + id);
            return "";
        }
    }

    public class PrivacyPolicyConfiguration : LocalizedTextFileConfiguration
    {
        public override string Key => "PrivacyPolicy";
        public override string TitleLocalizationKey => "SETTINGS_PRIVACY_POLICY_BUTTON";
    }

    public class UserAgreementConfiguration : LocalizedTextFileConfiguration
    {
        public override string Key => "UserAgreement";
        public override string TitleLocalizationKey => "SETTINGS_USER_AGREEMENT_BUTTON";
    }

    public class HelpAndFaqConfiguration : LocalizedTextFileConfiguration
    {
        public override string Key => "HelpAndFaq";
        public override string TitleLocalizationKey => "SETTINGS_HELP_BUTTON";
    }
}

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
    using Vorel.Settings.Help.JSON;

    /// Questions and answers, by their keys in the string tables.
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
            // whole or not at all: entries of another shape are skipped
            OrderedDictionary<string, string> all = [];
            foreach (var entry in (values["HowToPlay"] as ArrayList ?? []).OfType<Hashtable>())
            {
                QuestionAnswerPair pair = new(entry);
                if (!pair.Platforms.Contains(Platforms.GooglePlay) && !pair.Platforms.Contains(Platforms.Android) || pair.Question == "" || pair.Answer == "") continue;
                if (!all.TryAdd(pair.Question, pair.Answer))
                    Devorel.LogWarning("VorelSettings", $"Attempted to add the same {pair.Question} twice. Check your Help.json file for conflicts.");
            }
            HowToPlay = all;
        }
    }
}

namespace Vorel.Settings.Credits
{
    public class CreditsConfiguration : FilterableConfiguration
    {
        public sealed class CreditsNode
        {
            public string? Name = "";
            public string[]? Entries = [];
            public CreditsNode?[]? Children = [];
        }

        public override string Key => "Credits";
        public string Content { get; private set; } = "";

        public override void LoadFromJsonFile(JsonFile? jsonFile)
        {
            if (jsonFile?.Values["Credits"] is not ArrayList list) return;
            string json = new JsonTable { [Key] = list }.ToJson();
            if (JsonConvert.DeserializeObject<Dictionary<string, List<CreditsNode?>>>(json)?[Key] is not { Count: > 0 } nodes) return;
            StringBuilder text = new();
            Write(nodes, text);
            Content = text.ToString();
        }

        static void Write(IEnumerable<CreditsNode?> nodes, StringBuilder text)
        {
            foreach (var node in nodes)
            {
                if (node == null) continue;
                bool hasChildren = node.Children is { Length: > 0 };
                if (!string.IsNullOrEmpty(node.Name)) text.Append(node.Name).Append(hasChildren ? "\n\n" : "\n");
                foreach (string entry in node.Entries ?? []) text.Append(entry).Append('\n');
                if (hasChildren) Write(node.Children!, text);
                text.Append('\n');
            }
        }
    }
}
