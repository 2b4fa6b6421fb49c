using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Xml.Linq;
using Vorel.Debugging;

namespace Vorel.Authentication.Services;

/// <summary>A file that the publisher signs for one of its own devices.</summary>
public static class SignatureFile
{
    const string SignatureElement = "Signature";
    static readonly HashAlgorithmName s_hashAlgorithm = HashAlgorithmName.SHA1;
    static readonly RSASignaturePadding s_padding = RSASignaturePadding.Pkcs1;

    public static string PfxFilePath => Path.Combine(Host.ContentFolder, "Credentials", "vorel.p12");
    public static string SignatureFilePath => Path.Combine(Host.DataFolder, "vorel.xml");

    /// <summary>The file contains its own public key, so it is valid only if that is the trusted one.</summary>
    public static bool VerifyFile(string filePath, byte[] payload, string trustedPublicKey)
    {
        ArgumentNullException.ThrowIfNull(filePath);
        ArgumentNullException.ThrowIfNull(payload);
        if (trustedPublicKey.Length == 0 || !File.Exists(filePath)) return false;
        var root = XDocument.Load(filePath).Root;
        if (root?.Element(SignatureElement)?.Value is not { Length: > 0 } text) return false;
        byte[] signature = Convert.FromBase64String(text);
        try
        {
            using var key = RSA.Create();
            key.FromXmlString(trustedPublicKey);
            var trusted = key.ExportParameters(false);
            bool IsSame(string name, byte[]? part) => Convert.FromBase64String(root.Element(name)?.Value ?? "").AsSpan().SequenceEqual(part);
            return IsSame("Modulus", trusted.Modulus) && IsSame("Exponent", trusted.Exponent) && key.VerifyData(payload, signature, s_hashAlgorithm, s_padding);
        }
        catch (Exception error) when (error is CryptographicException or FormatException)
        {
            Devorel.LogWarning(nameof(SignatureFile), error.Message);
            return false;
        }
    }

    /// <summary>Used by the publisher: signs with the key in `PfxFilePath`. Writes nothing if there is none.</summary>
    public static void CreateFile(string filePath, byte[] payload, string password) => CreateFile(filePath, payload, password, PfxFilePath);

    internal static void CreateFile(string filePath, byte[] payload, string password, string pfxFilePath)
    {
        ArgumentNullException.ThrowIfNull(filePath);
        ArgumentNullException.ThrowIfNull(payload);
        ArgumentNullException.ThrowIfNull(password);
        using var certificate = LoadCertificateFromPfxFile(pfxFilePath, password);
        using var key = certificate?.GetRSAPrivateKey();
        if (key == null) return;
        var file = XDocument.Parse(key.ToXmlString(false));
        file.Root!.Add(new XElement(SignatureElement, Convert.ToBase64String(key.SignData(payload, s_hashAlgorithm, s_padding))));
        file.Save(filePath);
    }

    /// <summary>Ephemeral, so that the private key is not left in the system's key store.</summary>
    public static X509Certificate2? LoadCertificateFromPfxFile(string filePath, string password)
    {
        ArgumentNullException.ThrowIfNull(filePath);
        return File.Exists(filePath)
            ? X509CertificateLoader.LoadPkcs12CollectionFromFile(filePath, password, X509KeyStorageFlags.EphemeralKeySet).FirstOrDefault() : null;
    }
}
