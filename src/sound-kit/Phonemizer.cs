using System.Text.RegularExpressions;

namespace SoundKit;

/// <summary>Converts text to the phonemes of the speech model: those of espeak-ng, with some replaced.</summary>
static partial class Phonemizer
{
    /// <summary>For each language, its voice in espeak-ng and the replacements in their order.</summary>
    static readonly Dictionary<string, (string Voice, string Replacements)> languages = new()
    {
        ["en"] = ("en-us", "ʔˌn\u0329>tn ʔn\u0329>tn a^ɪ>I a^ʊ>W d^ʒ>ʤ e^ɪ>A t^ʃ>ʧ ɔ^ɪ>Y ə^l>ᵊl o^ʊ>O "
            + "ɜːɹ>ɜɹ ɜː>ɜɹ ɪə>iə ɚ>əɹ r>ɹ x>k ç>k ɐ>ə ɬ>l ː> o>ɔ ɾ>T ʔ>t"),
        ["de"] = ("de", "a^ɪ>I d^z>ʣ d^ʒ>ʤ e^ɪ>A o^ʊ>O ə^ʊ>Q s^s>S t^ʃ>ʧ ɔ^ɪ>Y o^ø>Y ɔ^ø>Y ɔ^y>Y ʏ>y ɜ>a ɐ>a r>ɾ ʁ>ɾ"),
        ["es"] = ("es", "a^ɪ>I a^ʊ>W d^z>ʣ d^ʒ>ʤ e^ɪ>A o^ʊ>O ə^ʊ>Q s^s>S t^s>ʦ t^ʃ>ʧ ɔ^ɪ>Y ʎ>ʝ"),
        ["fr"] = ("fr-fr", "a^ɪ>I a^ʊ>W d^z>ʣ d^ʒ>ʤ e^ɪ>A o^ʊ>O ə^ʊ>Q s^s>S t^s>ʦ t^ʃ>ʧ ɔ^ɪ>Y"),
    };

    /// <summary>Interjections that espeak-ng would spell out or mispronounce.</summary>
    static readonly Dictionary<string, string> interjections = new()
    {
        ["en shh"] = "ʃʃʃ", ["en mmm"] = "mmm", ["en hmpf"] = "hˈʌmf", ["en hooray"] = "hʊɹˈA",
        ["de mmh"] = "mmm", ["es mmm"] = "mmm", ["fr hmm"] = "mmm",
    };

    /// <summary>Words that espeak-ng mispronounces, respelled so that they come out right. [[ ]] encloses phonemes of espeak-ng.</summary>
    static readonly Dictionary<string, string> spellings = new(StringComparer.OrdinalIgnoreCase)
    {
        ["en lives"] = "livs", ["en raced"] = "rayst",
        ["de Ahornbaum"] = "Aahornbaum", ["de Blume"] = "Bluhme", ["de Blumen"] = "Bluhmen", ["de Bürste"] = "Bürsste", ["de drin"] = "drinn",
        ["de dunkel"] = "dungkel", ["de etwas"] = "etwass", ["de Feuerblumen"] = "Feuerbluhmen", ["de fortgeweht"] = "[[f'Ortg@v,e:t]]",
        ["de Fuchs"] = "Fucks", ["de Galopp"] = "[[gal'Op]]", ["de gewachsen"] = "[[g@v'aks@n]]", ["de größten"] = "gröhsten", ["de Hihi"] = "[[hih'i:]]",
        ["de hinterher"] = "hinterheer", ["de hört"] = "höhrt", ["de Juhu"] = "[[juh'u:]]", ["de Karotte"] = "[[kar'Ot@]]",
        ["de Karotten"] = "[[kar'Ot@n]]", ["de Karottennase"] = "[[kar'Ot@n,A:z@]]", ["de Kürbislaterne"] = "[[k'yrbIslat,Ern@]]",
        ["de Laterne"] = "[[lat'Ern@]]", ["de Laternen"] = "[[lat'Ern@n]]", ["de losgehen"] = "loosgehen", ["de losreiten"] = "loosreiten",
        ["de Marienkäfer"] = "[[mar'i:@nkE:f3]]", ["de Medaillen"] = "[[med'alj@n]]", ["de Mond"] = "Mohnd", ["de Mondblumen"] = "Mohndbluhmen",
        ["de Nachthimmel"] = "[[n'axth,Im@l]]", ["de Nasenlänge"] = "Nahsenlänge", ["de Pinguin"] = "Pingguin", ["de pustete"] = "puhstete",
        ["de regnete"] = "reegnete", ["de Rekord"] = "[[re:k'Ort]]", ["de ruft"] = "ruhft", ["de Schlaflied"] = "Schlahflied", ["de schläft"] = "schlähft",
        ["de Schneepferd"] = "[[Sn'e:pf,e:rt]]", ["de sprichst"] = "[[Spr'ICst]]", ["de Starflauer"] = "[[st'A:rflaU3]]",
        ["de Starflauers"] = "[[st'A:rflaU3s]]", ["de Umarmung"] = "[[Um'armUN]]", ["de Veilchen"] = "Feilchen", ["de Vögel"] = "Fögel",
        ["de vor"] = "[[fo:r]]", ["de wachsen"] = "[[v'aks@n]]", ["de Wow"] = "Wau", ["de wuchsen"] = "[[v'u:ks@n]]",
        ["de Zehenspitzen"] = "Zehenschpitzen", ["de zwinkert"] = "zwingkert",
        ["fr Chut"] = "Chutt", ["fr croc"] = "crok", ["fr dos"] = "[[d'o]]", ["fr jeune"] = "[[Z'Wn]]", ["fr jouent"] = "jouhent",
    };

    /// <summary>Returns the phonemes of a text. Punctuation stays, as it tells the model where to pause and how to end.</summary>
    public static string ToPhonemes(string language, string text) => string.Concat(Punctuation().Split(text).Where(part => part != "").Select(part =>
        Punctuation().IsMatch(part) ? part : interjections.GetValueOrDefault($"{language} {part.ToLowerInvariant()}") ?? Pronounce(language, part)));

    static string Pronounce(string language, string words)
    {
        var (voice, replacements) = languages[language];
        words = Word().Replace(words, word => spellings.GetValueOrDefault($"{language} {word}") ?? word.Value);
        string phonemes = LanguageSwitch().Replace(Tool.Run("espeak-ng", "-q", "--ipa=3", "--tie=^", "-v", voice, words), "").Trim();
        // espeak-ng writes "??" for the vowel of "kurz"
        if (language == "de") phonemes = SoftR().Replace(phonemes.Replace("??", "ʊɐ"), "a");
        foreach (string[] pair in replacements.Split(' ').Select(pair => pair.Split('>'))) phonemes = phonemes.Replace(pair[0], pair[1]);
        return Ties().Replace(phonemes, "");
    }

    [GeneratedRegex("""(\s*[;:,.!?¡¿—…"“”]+\s*)""")]
    private static partial Regex Punctuation();

    [GeneratedRegex(@"\w+")]
    private static partial Regex Word();

    [GeneratedRegex(@"\([a-z-]+\)")]
    private static partial Regex LanguageSwitch();

    /// <summary>A German r that is not followed by a vowel.</summary>
    [GeneratedRegex("ɾ(?![ˈˌ]?[aeiouyøœɛɪʊʏɔəɑɐɜæ])")]
    private static partial Regex SoftR();

    /// <summary>Ties between phonemes, and the marks below consonants that form a syllable of their own.</summary>
    [GeneratedRegex(@"[\^\-\u0329]")]
    private static partial Regex Ties();
}
