using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace Vorel.Extensions;

public static class StringExtensions
{
    const string ColorPrefix = "<color={0}>";
    const string ColorSuffix = "</color>";

    // The first match wins, in this order.
    static readonly (string code, string color)[] s_ansiColorMap =
        [("[94m", "blue"), ("[93m", "yellow"), ("[92m", "green"), ("[91m", "red"), ("[90m", "grey"), ("[0m", "white")];

    public static bool Contains(this string s, string substring, StringComparison comparison)
    {
        if (substring is null) throw new ArgumentNullException(nameof(substring), "substring cannot be null.");
        if (!Enum.IsDefined(comparison)) throw new ArgumentException("comparison is not a member of StringComparison", nameof(comparison));
        return s.Contains(substring, comparison);
    }

    public static bool ContainsAnyOf(this string s, string[] substrings, StringComparison comparison = StringComparison.CurrentCulture) =>
        substrings.Any(it => Contains(s, it, comparison));

    public static bool StartsWithAnyOf(this string s, string[] prefixes, StringComparison comparison = StringComparison.CurrentCulture) =>
        prefixes.Any(it => s.StartsWith(it, comparison));

    public static bool EndsWithAnyOf(this string s, string[] suffixes, StringComparison comparison = StringComparison.CurrentCulture) =>
        suffixes.Any(it => s.EndsWith(it, comparison));

    /// <summary>"HelloWorld" gives "hello-world".</summary>
    public static string ToKebabCase(this string self)
    {
        ArgumentNullException.ThrowIfNull(self);
        var text = new StringBuilder(self);
        for (int i = 0; i < text.Length; i++)
        {
            if (!char.IsLetterOrDigit(text[i])) text[i] = '-';
            else if (char.IsUpper(text[i]))
            {
                text[i] = char.ToLowerInvariant(text[i]);
                if (i > 0 && char.IsLetterOrDigit(text[i - 1])) text.Insert(i++, '-');
            }
        }
        return text.ToString();
    }

    /// <summary>"hello world" gives "Hello World", "LATN" gives "Latn".</summary>
    public static string? ToTitleCaseInvariant(this string self, char delimiter = ' ')
    {
        ArgumentNullException.ThrowIfNull(self);
        if (self.Length == 0) return null;
        char[] text = self.ToCharArray();
        text[0] = char.ToUpperInvariant(text[0]);
        for (int i = 1; i < text.Length; i++)
        {
            if (!char.IsLetter(text[i])) continue;
            text[i] = text[i - 1] == delimiter && text[i] != delimiter ? char.ToUpperInvariant(text[i]) : char.ToLowerInvariant(text[i]);
        }
        return new string(text);
    }

    public static string TrimPrefix(this string self, string prefix) =>
        self.StartsWith(prefix, StringComparison.CurrentCulture) ? self[prefix.Length..] : self;

    public static string TrimSuffix(this string self, string suffix) =>
        self.EndsWith(suffix, StringComparison.CurrentCulture) ? self[..^suffix.Length] : self;

    public static string Truncate(this string self, int length, string? suffix = null)
    {
        if (length >= self.Length) return self;
        suffix ??= "";
        return string.Concat(self.AsSpan(0, length - suffix.Length), suffix);
    }

    /// <summary>"[91mError" gives "&lt;color=red&gt;Error&lt;/color&gt;".</summary>
    [return: NotNullIfNotNull(nameof(s))]
    public static string? ConvertAnsiColorToRichText(this string? s)
    {
        if (string.IsNullOrEmpty(s)) return s;
        foreach (var (code, color) in s_ansiColorMap)
        {
            if (!s.Contains(code)) continue;
            string rest = s.Replace(code, "");
            return rest.Length == 0 ? "" : ColorPrefix.Replace("{0}", color) + rest + ColorSuffix;
        }
        return s;
    }

    [return: NotNullIfNotNull(nameof(s))]
    public static string? TrimEndAnsiColors(this string? s)
    {
        if (string.IsNullOrEmpty(s)) return s;
        foreach (var (code, _) in s_ansiColorMap) s = s.TrimSuffix(code);
        return s;
    }

    public static bool TryParse<TEnum>(this string self, bool ignoreCase, out TEnum result) where TEnum : struct
    {
        ArgumentNullException.ThrowIfNull(self);
        if (!typeof(TEnum).IsEnum) throw new ArgumentException("@TEnum is not an enumeration type.");
        return Enum.TryParse(self, ignoreCase, out result);
    }
}

public static class EnumExtensions
{
    static readonly ConcurrentDictionary<string, string> assetNames = new();              // a ride needs the same few all the time

    /// <summary>"SOME_VALUE" gives "SomeValue".</summary>
    public static string EnumToAssetName(this string s) => assetNames.GetOrAdd(s, static s =>
        string.Concat(s.ToLowerInvariant().Split('_').Select(static it => it.Length == 0 ? "" : char.ToUpperInvariant(it[0]) + it[1..])));

    /// <summary>"SomeValue2" gives "SOME_VALUE_2".</summary>
    public static string AssetNameToEnum(this string s)
    {
        var text = new StringBuilder(s.Length + 8);
        for (int i = 0; i < s.Length; i++)
        {
            if (i > 0 && char.IsLetter(s[i - 1]) && (!char.IsLetter(s[i]) || char.IsUpper(s[i]))) text.Append('_').Append(s[i]);
            else text.Append(char.ToUpperInvariant(s[i]));
        }
        return text.ToString();
    }
}
