using System.Security.Cryptography;
using System.Text;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.Saving.FileStorage;

/// <summary>The signature that tells whether anybody else has written into the file.</summary>
public partial class SignedSaveFile
{
    // Files of the first format were signed differently: one that holds a number is taken over as it is.
    static bool IsFirstFormat(Hashtable content) =>
        SignedPart(content) is { } signed && VersionOf(signed) == 1 &&
        GetSignedDataHashtable(content) is { } data && data.Values.OfType<double>().Any();

    // Earlier files were signed over numbers and an order of keys as the device's language has them.
    static bool IsSignedInLocale(Hashtable content, IReadOnlyList<string> salts) =>
        GetEmbeddedSignature(content) is { } signature &&
        signature.AsSpan().SequenceEqual(Digest(PrepareHashInput(content, salts, DeviceCulture)));

    // Saved games may move to another computer: the file names the one that has signed it. Earlier ones did not, but the preferences
    // that came with them may know it.
    static bool IsSignedElsewhere(Hashtable content) =>
        new[] { content[Format.Machine.Key] as string, Host.EarlierId }
            .Any(id => id != null && (IsSignatureValid(content, [id]) || IsSignedInLocale(content, [id])));

    void Sign()
    {
        if (salts is [var machine, ..]) lock (_content) _content[Format.Machine.Key] = machine;
        SetSignature(_content, ComputeSignature(_content, salts));
    }

    // The current one is the same on all devices.
    static CultureInfo DeviceCulture
    {
        get
        {
            try { return CultureInfo.GetCultureInfo(Host.Language); }
            catch (CultureNotFoundException) { return CultureInfo.InvariantCulture; }
        }
    }

    public static byte[]? GetEmbeddedSignature(Hashtable? content)
    {
        if (content?[Format.Signature.Key] is not string { Length: > 0 } text) return null;
        byte[] bytes = new byte[text.Length];
        return Convert.TryFromBase64String(text, bytes, out int length) ? bytes[..length] : null;
    }

    public static void SetSignature(Hashtable? content, byte[]? signature)
    {
        if (content == null || signature == null) return;
        lock (content) content[Format.Signature.Key] = Convert.ToBase64String(signature);
    }

    public static byte[]? ComputeSignature(Hashtable? content, IReadOnlyList<string> salts) =>
        content == null ? null : Digest(PrepareHashInput(content, salts));

    public static bool IsSignatureValid(Hashtable? content, IReadOnlyList<string> salts) =>
        content != null && GetEmbeddedSignature(content) is { } signature &&
        signature.AsSpan().SequenceEqual(ComputeSignature(content, salts));

    /// <summary>The text that is signed: the same on every device and in every language.</summary>
    public static string PrepareHashInput(Hashtable content, IReadOnlyList<string> salts) =>
        PrepareHashInput(content, salts, CultureInfo.InvariantCulture);

    static string PrepareHashInput(Hashtable content, IReadOnlyList<string> salts, CultureInfo culture)
    {
        var text = new StringBuilder(SaltTokens.Prefix);
        if (SignedPart(content) is { } signed)
        {
            text.Append(VersionOf(signed));
            if (GetSignedDataHashtable(content) is { } data)
            {
                IComparer<string> order = culture == CultureInfo.InvariantCulture
                    ? StringComparer.Ordinal : StringComparer.Create(culture, ignoreCase: false);
                foreach (string key in data.Keys.Cast<string>().Order(order))
                    text.Append(key).Append(TextOf(data[key], culture));
            }
        }
        foreach (string salt in salts) text.Append(salt);
        return text.Append(SaltTokens.Suffix).ToString();
    }

    static string? TextOf(object? value, CultureInfo culture) => value switch
    {
        double number => number.ToString("R", culture),
        Hashtable or ArrayList => VorelJson.JSONEncode(value, false, true),
        _ => Convert.ToString(value, culture),
    };

    static byte[] Digest(string text) => SHA256.HashData(Encoding.UTF8.GetBytes(text));

    static Hashtable? SignedPart(Hashtable? content) => content?[Format.Signed.Key] as Hashtable;

    static int VersionOf(Hashtable signed) => signed.GetValue(Format.Signed.Version.Key, 0);
}
