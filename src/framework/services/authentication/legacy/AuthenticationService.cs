using Vorel.Core;
using Vorel.Initialization;

namespace Vorel.Authentication.Legacy;

public interface IAuthenticationService
{
    bool IsAuthenticated { get; }
    event Action<IAuthenticationService>? Updated;
    void Refresh();
}

/// <summary>Older way to recognize the publisher's own devices.</summary>
public sealed class AuthenticationService : IAuthenticationService, IDisposable
{
    bool _isInternalDevice;

    public AuthenticationService()
    {
        Device.FileRequestComplete += OnFileRequestComplete;
        _isInternalDevice = Device.IsInternal;
    }

    public event Action<IAuthenticationService>? Updated;
    public bool IsAuthenticated => _isInternalDevice || Device.IsInternal;
    public void Refresh() => Device.UpdateStatus();
    public void Dispose() => Device.FileRequestComplete -= OnFileRequestComplete;

    void OnFileRequestComplete()
    {
        if (Device.IsInternal == _isInternalDevice) return;
        _isInternalDevice = !_isInternalDevice;
        Updated?.Invoke(this);
    }
}

public class LegacyAuthenticationSettings : ModuleSettings
{
    [Stored] public string _internalDeviceKeyword = "";
    [Stored] public string _internalAddress = "";
    [Stored] public string _serverPublicKey = "";                                         // upper-case hexadecimal
}

public class AuthenticationInitializer : ModuleInitializer<LegacyAuthenticationSettings>
{
    public override void InitializeModule()
    {
        Device.Configure(new DesktopDevice(Settings!._internalDeviceKeyword), new(Settings._internalAddress, Settings._serverPublicKey));
        CoreServices.Set<IAuthenticationService>(new AuthenticationService());
        OnSuccess();
    }

    public override bool IsModuleInitialized() => CoreServices.Get<IAuthenticationService>() != null;
}
