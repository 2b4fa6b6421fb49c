using System.Text;
using Vorel.Core;
using Vorel.Initialization;

namespace Vorel.Authentication.Services
{
    /// A machine is one of the maker's own when a tester has said so in its preferences, or when it holds the maker's signature.
    public class AuthenticationService(string signedText = "", string trustedPublicKey = "") : IAuthenticationService
    {
        public const string InternalKey = "AuthenticationService.IsInternal";

        public bool IsAuthenticated { get; private set; }
        public event Action<IAuthenticationService>? Updated;

        public void Refresh()
        {
            bool isInternal = Prefs.Int(InternalKey) == 1 || SignatureFile.VerifyFile(SignatureFile.SignatureFilePath, Encoding.UTF8.GetBytes(signedText), trustedPublicKey);
            if (isInternal == IsAuthenticated) return;
            IsAuthenticated = isInternal;
            Updated?.Invoke(this);
        }
    }
}

namespace Vorel.Authentication.Initialization
{
    using Vorel.Authentication.Services;

    /// Empty values trust nobody.
    public class AuthenticationSettings : ModuleSettings
    {
        [Stored] public string _signedText = "";
        [Stored] public string _trustedPublicKey = "";                                    // as XML
    }

    public class AuthenticationInitializer : ModuleInitializer<AuthenticationSettings>
    {
        public override void InitializeModule()
        {
            var service = CreateService(Settings!);
            service.Refresh();
            CoreServices.Set<IAuthenticationService>(service);
            OnSuccess();
        }

        public override bool IsModuleInitialized() => CoreServices.Get<IAuthenticationService>() != null;
        public static IAuthenticationService CreateService(AuthenticationSettings settings) => new AuthenticationService(settings._signedText, settings._trustedPublicKey);
    }
}
