using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Vorel.Saving;

/// <summary>Texts in the stored preferences, enciphered for this device and under hashed names.
/// Secure keys live here while there is no signed save file.</summary>
public static class EncryptedPlayerPrefs
{
    public static string EncryptionPrefix => SavingSettings.Current._preferencePrefix;
    public static string EncryptionSuffix => SavingSettings.Current._preferenceSuffix;

    public static void SetValue(string key, string value) =>
        Prefs.Set(GetHashString(key), Encrypt(LengthOf(key) + value + Host.Id));

    public static string? GetValue(string key)
    {
        string name = GetHashString(key);
        if (!Prefs.Has(name)) return null;
        try
        {
            string text = Decrypt(Prefs.Text(name));
            return text[LengthOf(key).Length..^Host.Id.Length];
        }
        catch (Exception error) when (error is CryptographicException or FormatException or ArgumentOutOfRangeException)
        {
            Log.Warning($"The value of \"{key}\" is damaged and counts as missing");
            return null;
        }
    }

    public static void RemoveKey(string key) => Prefs.Remove(GetHashString(key));

    public static string Encrypt(string input) => Convert.ToBase64String(EncryptToByteArray(input));
    public static string Decrypt(string input) => DecryptByteArray(Convert.FromBase64String(input));

    public static byte[] EncryptToByteArray(string input)
    {
        using var cipher = Cipher();
        return cipher.EncryptCbc(Encoding.UTF8.GetBytes(input), cipher.IV);
    }

    public static string DecryptByteArray(byte[] input)
    {
        using var cipher = Cipher();
        return Encoding.UTF8.GetString(cipher.DecryptCbc(input, cipher.IV));
    }

    public static byte[] GetHash(string input) =>
        SHA1.HashData(Encoding.UTF8.GetBytes(EncryptionPrefix + Host.Id + input + EncryptionSuffix));

    public static string GetHashString(string input) => Convert.ToHexString(GetHash(input));

    static string LengthOf(string key) => key.Length.ToString(CultureInfo.InvariantCulture);

    // Not every system still brings the RC2 of earlier days.
    static Aes Cipher()
    {
        var cipher = Aes.Create();
        cipher.Key = SHA256.HashData(Encoding.UTF8.GetBytes(EncryptionPrefix + Host.Id));
        cipher.IV = Encoding.UTF8.GetBytes(Host.Id[^16..]);
        return cipher;
    }
}
