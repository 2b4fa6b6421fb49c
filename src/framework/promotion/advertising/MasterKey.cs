using System.Security.Cryptography;
using System.Text;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.Advertising;

/// <summary>Verifies that a key file comes from the publisher.</summary>
public sealed class MasterKey
{
    public sealed record KeyInfo(List<string> IDs, string Hash);

    readonly KeyInfo? m_LiveKeysInfo;
    string m_ComputedHash = "";

    public MasterKey(string path)
    {
        if (Resources.Load<TextAsset>(path) is not { } text || VorelJson.JSONDecode(text.Text) is not Hashtable table) return;
        m_LiveKeysInfo = new(Configurations.AdWrapperConfiguration.ReadStrings(table, "ids") ?? [], table.GetValue("hash", "") ?? "");
    }

    public bool IsSupported => m_LiveKeysInfo != null;
    public IReadOnlyList<string> AppKeys => m_LiveKeysInfo?.IDs ?? [];

    public void Load(string salt)
    {
        if (m_LiveKeysInfo != null) m_ComputedHash = AdKeyEncryption.SHA1HashStringForUTF8String(salt, string.Concat(m_LiveKeysInfo.IDs));
    }

    public bool SecuritySignMatch() => m_LiveKeysInfo is { Hash: not "" } info && info.Hash == m_ComputedHash;
}

public static class AdKeyEncryption
{
    /// <summary>Computes SHA-512, despite its older name.</summary>
    public static string SHA1HashStringForUTF8String(string salt, string data) =>
        Convert.ToHexStringLower(SHA512.HashData(Encoding.UTF8.GetBytes(data + salt)));
}
