using System.Security.Cryptography;
using System.Text;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.Saving.FileStorage;

/// <summary>The signature, which reveals changes made outside the program.</summary>
public partial class SignedSaveFile
{
    // Files of the first format were signed differently: one that contains a number is accepted as it is.
    static bool IsFirstFormat(Hashtable content) =>
        SignedPart(content) is { } signed && VersionOf(signed) == 1 &&
        GetSignedDataHashtable(content) is { } data && data.Values.OfType<double>().Any();

    // Earlier files were signed with numbers and key order as in the device's language.
    static bool IsSignedInLocale(Hashtable content, IReadOnlyList<string> salts) =>
        GetEmbeddedSignature(content) is { } signature &&
        signature.AsSpan().SequenceEqual(Digest(PrepareHashInput(content, salts, DeviceCulture)));

    // Saves may move to another computer: the file names the one that signed it. Earlier files did not, but the preferences
    // that came with them may know it.
    static bool IsSignedByOtherDevice(Hashtable content) =>
        new[] { content[Format.Machine.Key] as string, Host.PreviousDeviceId }
            .Any(id => id != null && (IsSignatureValid(content, [id]) || IsSignedInLocale(content, [id])));

    void Sign()
    {
        if (salts is [var deviceId, ..]) lock (_content) _content[Format.Machine.Key] = deviceId;
        SetSignature(_content, ComputeSignature(_content, salts));
    }

    // Not CultureInfo.CurrentCulture, which is the same on all devices.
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

    /// <summary>Returns the text to sign, which is the same on every device and in every language.</summary>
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
                    text.Append(key).Append(FormatValue(data[key], culture));
            }
        }
        foreach (string salt in salts) text.Append(salt);
        return text.Append(SaltTokens.Suffix).ToString();
    }

    static string? FormatValue(object? value, CultureInfo culture) => value switch
    {
        double number => number.ToString("R", culture),
        Hashtable or ArrayList => VorelJson.JSONEncode(value, false, true),
        _ => Convert.ToString(value, culture),
    };

    static byte[] Digest(string text) => SHA256.HashData(Encoding.UTF8.GetBytes(text));

    static Hashtable? SignedPart(Hashtable? content) => content?[Format.Signed.Key] as Hashtable;

    static int VersionOf(Hashtable signed) => signed.GetValue(Format.Signed.Version.Key, 0);
}
