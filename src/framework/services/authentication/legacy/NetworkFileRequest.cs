using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Vorel.Authentication.Legacy;

/// <summary>Where the maker's own file lies, and the key of the server that has it. Without an address nobody is asked.</summary>
public sealed record InternalNetwork(string Address = "", string PublicKey = "");

/// <summary>Asks for the file; only that it is there counts.</summary>
public class NetworkFileRequest(InternalNetwork network)
{
    const int Found = 200;

    public event Action<bool>? RequestComplete;

    public void Send()
    {
        if (!network.Address.StartsWith("https://", StringComparison.Ordinal) || !Web.IsReachable)
        {
            RequestComplete?.Invoke(false);
            return;
        }
        var request = new WebRequest("GET", network.Address) { Trusts = new CertificateHandler(network.PublicKey).ValidateCertificate };
        request.Send().Done += () => OnRequestCompleted(request);
    }

    public void OnRequestCompleted(WebRequest operation)
    {
        ArgumentNullException.ThrowIfNull(operation);
        RequestComplete?.Invoke(operation.Code == Found);
    }
}

/// <summary>Trusts one server key, whoever signed it.</summary>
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
