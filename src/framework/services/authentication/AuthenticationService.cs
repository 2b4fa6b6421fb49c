using System.Text;

namespace Vorel.Authentication.Services;

/// <summary>A machine is one of the maker's own when a tester has said so in its preferences, or when it holds the maker's signature.</summary>
public class AuthenticationService(string signedText = "", string trustedPublicKey = "") : IAuthenticationService
{
    public const string InternalKey = "AuthenticationService.IsInternal";

    public bool IsAuthenticated { get; private set; }
    public event Action<IAuthenticationService>? Updated;

    public void Refresh()
    {
        bool isInternal = Prefs.Int(InternalKey) == 1
            || SignatureFile.VerifyFile(SignatureFile.SignatureFilePath, Encoding.UTF8.GetBytes(signedText), trustedPublicKey);
        if (isInternal == IsAuthenticated) return;
        IsAuthenticated = isInternal;
        Updated?.Invoke(this);
    }
}
