using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;
using Engine;
using Vorel.Authentication.Legacy;
using Vorel.Authentication.Services;

namespace Velmora.Tests.Framework.Services;

/// A device belongs to the publisher only if a tester's preference, a signature or the publisher's network says so.
public sealed class AuthenticationTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public void Dispose() => game.Dispose();

    static X509Certificate2 Certificate(RSA key) => new CertificateRequest("CN=test", key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1)
        .CreateSelfSigned(DateTimeOffset.UnixEpoch, new DateTimeOffset(2100, 1, 1, 0, 0, 0, TimeSpan.Zero));

    [Fact]
    public void Only_the_trusted_keys_signature_counts()
    {
        using RSA publisherKey = RSA.Create(2048), otherKey = RSA.Create(2048);
        string pfx = Path.Combine(Host.DataFolder, "key.p12");
        using (var certificate = Certificate(publisherKey)) File.WriteAllBytes(pfx, certificate.Export(X509ContentType.Pfx, "word"));
        byte[] payload = Encoding.UTF8.GetBytes("a text");
        SignatureFile.CreateFile(SignatureFile.SignatureFilePath, payload, "word", pfx);

        bool IsTrusted(string signedText, RSA trustedKey)
        {
            var service = new Vorel.Authentication.Services.AuthenticationService(signedText, trustedKey.ToXmlString(false));
            service.Refresh();
            return service.IsAuthenticated;
        }
        Assert.Equal((true, false, false), (IsTrusted("a text", publisherKey), IsTrusted("another", publisherKey), IsTrusted("a text", otherKey)));
        File.Delete(SignatureFile.SignatureFilePath);
        Assert.False(IsTrusted("a text", publisherKey));
        Prefs.Set(Vorel.Authentication.Services.AuthenticationService.InternalKey, 1);
        Assert.True(IsTrusted("", otherKey));
    }

    [Fact]
    public void The_internal_network_is_queried_only_until_it_confirms_the_device()
    {
        int requestCount = 0;
        Web.LocalHandler = _ => { requestCount++; return []; };
        using var service = new Vorel.Authentication.Legacy.AuthenticationService();
        int updates = 0;
        service.Updated += _ => updates++;
        service.Refresh();                                                                // without an address, no request is sent
        game.Frame(3);
        Assert.Equal((0, false), (requestCount, service.IsAuthenticated));

        Device.Configure(new DesktopDevice(), new("https://makers.invalid/file.json"));
        service.Refresh();
        service.Refresh();
        game.Frame(3);
        service.Refresh();
        Assert.Equal((1, true, 1), (requestCount, service.IsAuthenticated, updates));
    }

    [Fact]
    public void A_server_is_trusted_by_its_public_key()
    {
        using RSA key = RSA.Create(1024), other = RSA.Create(1024);
        using var certificate = Certificate(key);
        Assert.True(new CertificateHandler(Convert.ToHexString(key.ExportRSAPublicKey())).ValidateCertificate(certificate.RawData));
        Assert.False(new CertificateHandler(Convert.ToHexString(other.ExportRSAPublicKey())).ValidateCertificate(certificate.RawData));
        Assert.False(new CertificateHandler("").ValidateCertificate(certificate.RawData));
    }
}
