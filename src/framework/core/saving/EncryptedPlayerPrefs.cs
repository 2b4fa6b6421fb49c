using System.Security.Cryptography;
using System.Text;

namespace Vorel.Saving;

/// <summary>Texts in the stored preferences, enciphered for this device and under hashed names.
/// Secure keys live here while there is no signed save file.</summary>
public static class EncryptedPlayerPrefs
{
    const char Mark = '~';                                                                // of what the present cipher wrote

    public static string EncryptionPrefix => SavingSettings.OrDefault._preferencePrefix;
    public static string EncryptionSuffix => SavingSettings.OrDefault._preferenceSuffix;

    public static void SetValue(string key, string value) =>
        Prefs.Set(GetHashString(key), Encrypt(LengthOf(key) + value + Host.Id));

    public static string? GetValue(string key) => GetValue(key, Host.Id) ?? (Host.EarlierId is { } earlier ? GetValue(key, earlier) : null);

    static string? GetValue(string key, string machine)
    {
        string name = Convert.ToHexString(Hash(key, machine));
        if (!Prefs.Has(name)) return null;
        try
        {
            string text = Decipher(Prefs.Text(name), machine);
            return text[LengthOf(key).Length..^machine.Length];
        }
        catch (Exception error) when (error is CryptographicException or PlatformNotSupportedException or FormatException or ArgumentOutOfRangeException)
        {
            Log.Warning($"The value of \"{key}\" is damaged and counts as missing");
            return null;
        }
    }

    public static void RemoveKey(string key) => Prefs.Remove(GetHashString(key));

    public static string Encrypt(string input) => Mark + Convert.ToBase64String(EncryptToByteArray(input));
    public static string Decrypt(string input) => Decipher(input, Host.Id);

    public static byte[] EncryptToByteArray(string input)
    {
        using var cipher = Cipher(Host.Id);
        return cipher.EncryptCbc(Encoding.UTF8.GetBytes(input), cipher.IV);
    }

    public static string DecryptByteArray(byte[] bytes) => Decipher(bytes, Cipher(Host.Id));

    static string Decipher(string input, string machine) =>
        Decipher(Convert.FromBase64String(input.TrimStart(Mark)), input.StartsWith(Mark) ? Cipher(machine) : EarlierCipher(machine));

    static string Decipher(byte[] bytes, SymmetricAlgorithm cipher)
    {
        using (cipher) return Encoding.UTF8.GetString(cipher.DecryptCbc(bytes, cipher.IV));
    }

    public static byte[] GetHash(string input) => Hash(input, Host.Id);
    public static string GetHashString(string input) => Convert.ToHexString(GetHash(input));

    static byte[] Hash(string input, string machine) =>
        SHA1.HashData(Encoding.UTF8.GetBytes(EncryptionPrefix + machine + input + EncryptionSuffix));

    static string LengthOf(string key) => key.Length.ToString(CultureInfo.InvariantCulture);

    static Aes Cipher(string machine)
    {
        var cipher = Aes.Create();
        cipher.Key = SHA256.HashData(Encoding.UTF8.GetBytes(EncryptionPrefix + machine));
        cipher.IV = Encoding.UTF8.GetBytes(machine[^16..]);
        return cipher;
    }

    // Of earlier versions' values. Not every system still has it.
    static RC2 EarlierCipher(string machine)
    {
        var cipher = RC2.Create();
        cipher.KeySize = 80;
        cipher.Key = Encoding.UTF8.GetBytes(machine[..10]);
        cipher.IV = Encoding.UTF8.GetBytes(machine[^10..^2]);
        return cipher;
    }
}
