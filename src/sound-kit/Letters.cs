using System.Text.RegularExpressions;

namespace SoundKit;

/// <summary>Turns letters into the signs that the speech model knows for sounds: those of espeak-ng, some of them exchanged.</summary>
static partial class Letters
{
    /// <summary>espeak-ng's name of each language, and what is exchanged, in this order.</summary>
    static readonly Dictionary<string, (string Voice, string Signs)> languages = new()
    {
        ["en"] = ("en-us", "ʔˌn\u0329>tn ʔn\u0329>tn a^ɪ>I a^ʊ>W d^ʒ>ʤ e^ɪ>A t^ʃ>ʧ ɔ^ɪ>Y ə^l>ᵊl o^ʊ>O "
            + "ɜːɹ>ɜɹ ɜː>ɜɹ ɪə>iə ɚ>əɹ r>ɹ x>k ç>k ɐ>ə ɬ>l ː> o>ɔ ɾ>T ʔ>t"),
        ["de"] = ("de", "a^ɪ>I d^z>ʣ d^ʒ>ʤ e^ɪ>A o^ʊ>O ə^ʊ>Q s^s>S t^ʃ>ʧ ɔ^ɪ>Y o^ø>Y ɔ^ø>Y ɔ^y>Y ʏ>y ɜ>a ɐ>a r>ɾ ʁ>ɾ"),
        ["es"] = ("es", "a^ɪ>I a^ʊ>W d^z>ʣ d^ʒ>ʤ e^ɪ>A o^ʊ>O ə^ʊ>Q s^s>S t^s>ʦ t^ʃ>ʧ ɔ^ɪ>Y ʎ>ʝ"),
        ["fr"] = ("fr-fr", "a^ɪ>I a^ʊ>W d^z>ʣ d^ʒ>ʤ e^ɪ>A o^ʊ>O ə^ʊ>Q s^s>S t^s>ʦ t^ʃ>ʧ ɔ^ɪ>Y"),
    };

    /// <summary>What espeak-ng would spell out or say wrongly.</summary>
    static readonly Dictionary<string, string> calls = new()
    {
        ["en shh"] = "ʃʃʃ", ["en mmm"] = "mmm", ["en hmpf"] = "hˈʌmf", ["en hooray"] = "hʊɹˈA",
        ["de mmh"] = "mmm", ["de hmpf"] = "hˈʊmf", ["es mmm"] = "mmm", ["es mmf"] = "hˈumf", ["fr hmm"] = "mmm", ["fr hmpf"] = "hˈœmf",
    };

    /// <summary>Marks stay as they are: they tell the model where to pause and how to end.</summary>
    public static string Sounds(string language, string text) => string.Concat(Marks().Split(text).Where(part => part != "").Select(part =>
        Marks().IsMatch(part) ? part : calls.GetValueOrDefault($"{language} {part.ToLowerInvariant()}") ?? Spoken(language, part)));

    static string Spoken(string language, string words)
    {
        var (voice, signs) = languages[language];
        string sounds = OtherLanguage().Replace(Tool.Run("espeak-ng", "-q", "--ipa=3", "--tie=^", "-v", voice, words), "").Trim();
        // "??" stands for the vowel of "kurz"
        if (language == "de") sounds = SoftR().Replace(sounds.Replace("??", "ʊɐ"), "a");
        foreach (string[] pair in signs.Split(' ').Select(pair => pair.Split('>'))) sounds = sounds.Replace(pair[0], pair[1]);
        return Ties().Replace(sounds, "");
    }

    [GeneratedRegex("""(\s*[;:,.!?¡¿—…"“”]+\s*)""")]
    private static partial Regex Marks();

    [GeneratedRegex(@"\([a-z-]+\)")]
    private static partial Regex OtherLanguage();

    /// <summary>A German r that no vowel follows.</summary>
    [GeneratedRegex("ɾ(?![ˈˌ]?[aeiouyøœɛɪʊʏɔəɑɐɜæ])")]
    private static partial Regex SoftR();

    /// <summary>Ties between signs, and strokes under consonants that are a syllable by themselves.</summary>
    [GeneratedRegex(@"[\^\-\u0329]")]
    private static partial Regex Ties();
}
