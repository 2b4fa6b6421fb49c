using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Vorel.Authentication.Legacy;

/// <summary>URL of the publisher's internal file and the public key of its server. Without a URL no request is sent.</summary>
public sealed record InternalNetwork(string Address = "", string PublicKey = "");

/// <summary>Requests the file and checks only that it exists.</summary>
public class NetworkFileRequest(InternalNetwork network)
{
    const int HttpOk = 200;

    public event Action<bool>? RequestComplete;

    public void Send()
    {
        if (!network.Address.StartsWith("https://", StringComparison.Ordinal) || !Web.IsReachable)
        {
            RequestComplete?.Invoke(false);
            return;
        }
        var request = new WebRequest("GET", network.Address) { CertificateValidator = new CertificateHandler(network.PublicKey).ValidateCertificate };
        request.Send().Done += () => OnRequestCompleted(request);
    }

    public void OnRequestCompleted(WebRequest request)
    {
        ArgumentNullException.ThrowIfNull(request);
        RequestComplete?.Invoke(request.StatusCode == HttpOk);
    }
}

/// <summary>Trusts a single server key, no matter who signed the certificate.</summary>
public class CertificateHandler(string publicKey)
{
    readonly string _publicKey = publicKey;

    public bool ValidateCertificate(byte[] data)
    {
        ArgumentNullException.ThrowIfNull(data);
        using var certificate = X509CertificateLoader.LoadCertificate(data);
        using RSA? key = certificate.GetRSAPublicKey();
        return key != null && Convert.ToHexString(key.ExportRSAPublicKey()) == _publicKey;
    }
}
