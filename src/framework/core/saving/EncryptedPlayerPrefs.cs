using System.Security.Cryptography;
using System.Text;

namespace Vorel.Saving;

/// <summary>Strings in the stored preferences, encrypted for this device and stored under hashed names.
/// Holds the secure keys while there is no signed save file.</summary>
public static class EncryptedPlayerPrefs
{
    const char AesPrefix = '~';                                                           // marks values written with the current cipher

    public static string EncryptionPrefix => SavingSettings.OrDefault._preferencePrefix;
    public static string EncryptionSuffix => SavingSettings.OrDefault._preferenceSuffix;

    public static void SetValue(string key, string value) =>
        Prefs.Set(GetHashString(key), Encrypt(LengthOf(key) + value + Host.DeviceId));

    public static string? GetValue(string key) => GetValue(key, Host.DeviceId) ?? (Host.PreviousDeviceId is { } previousId ? GetValue(key, previousId) : null);

    static string? GetValue(string key, string deviceId)
    {
        string name = Convert.ToHexString(Hash(key, deviceId));
        if (!Prefs.Has(name)) return null;
        try
        {
            string text = DecryptWith(Prefs.GetString(name), deviceId);
            return text[LengthOf(key).Length..^deviceId.Length];
        }
        catch (Exception error) when (error is CryptographicException or PlatformNotSupportedException or FormatException or ArgumentOutOfRangeException)
        {
            Log.Warning($"The value of \"{key}\" is corrupt and is treated as missing");
            return null;
        }
    }

    public static void RemoveKey(string key) => Prefs.Remove(GetHashString(key));

    public static string Encrypt(string input) => AesPrefix + Convert.ToBase64String(EncryptToByteArray(input));
    public static string Decrypt(string input) => DecryptWith(input, Host.DeviceId);

    public static byte[] EncryptToByteArray(string input)
    {
        using var cipher = CreateCipher(Host.DeviceId);
        return cipher.EncryptCbc(Encoding.UTF8.GetBytes(input), cipher.IV);
    }

    public static string DecryptByteArray(byte[] bytes) => DecryptWith(bytes, CreateCipher(Host.DeviceId));

    static string DecryptWith(string input, string deviceId) =>
        DecryptWith(Convert.FromBase64String(input.TrimStart(AesPrefix)), input.StartsWith(AesPrefix) ? CreateCipher(deviceId) : CreateLegacyCipher(deviceId));

    static string DecryptWith(byte[] bytes, SymmetricAlgorithm cipher)
    {
        using (cipher) return Encoding.UTF8.GetString(cipher.DecryptCbc(bytes, cipher.IV));
    }

    public static byte[] GetHash(string input) => Hash(input, Host.DeviceId);
    public static string GetHashString(string input) => Convert.ToHexString(GetHash(input));

    static byte[] Hash(string input, string deviceId) =>
        SHA1.HashData(Encoding.UTF8.GetBytes(EncryptionPrefix + deviceId + input + EncryptionSuffix));

    static string LengthOf(string key) => key.Length.ToString(CultureInfo.InvariantCulture);

    static Aes CreateCipher(string deviceId)
    {
        var cipher = Aes.Create();
        cipher.Key = SHA256.HashData(Encoding.UTF8.GetBytes(EncryptionPrefix + deviceId));
        cipher.IV = Encoding.UTF8.GetBytes(deviceId[^16..]);
        return cipher;
    }

    // For values of earlier versions. Not every system still supports it.
    static RC2 CreateLegacyCipher(string deviceId)
    {
        var cipher = RC2.Create();
        cipher.KeySize = 80;
        cipher.Key = Encoding.UTF8.GetBytes(deviceId[..10]);
        cipher.IV = Encoding.UTF8.GetBytes(deviceId[^10..^2]);
        return cipher;
    }
}
