using System.Text;

namespace Vorel.Authentication.Services;

/// <summary>Recognizes the publisher's own devices: by a preference that testers set, or by a file signed by the publisher.</summary>
public class AuthenticationService(string signedText = "", string trustedPublicKey = "") : IAuthenticationService
{
    public const string InternalKey = "AuthenticationService.IsInternal";

    public bool IsAuthenticated { get; private set; }
    public event Action<IAuthenticationService>? Updated;

    public void Refresh()
    {
        bool isInternal = Prefs.GetInt(InternalKey) == 1
            || SignatureFile.VerifyFile(SignatureFile.SignatureFilePath, Encoding.UTF8.GetBytes(signedText), trustedPublicKey);
        if (isInternal == IsAuthenticated) return;
        IsAuthenticated = isInternal;
        Updated?.Invoke(this);
    }
}
