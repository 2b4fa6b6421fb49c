using Vorel.Authentication.Services;
using Vorel.Core;
using Vorel.Initialization;

namespace Vorel.Authentication.Initialization;

/// <summary>Without a public key, no signature file is accepted.</summary>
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
    public static IAuthenticationService CreateService(AuthenticationSettings settings) =>
        new AuthenticationService(settings._signedText, settings._trustedPublicKey);
}
