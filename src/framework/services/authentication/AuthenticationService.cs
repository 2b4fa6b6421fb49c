using Vorel.Core;
using Vorel.Initialization;

namespace Vorel.Authentication.Services
{
    /// A machine is one of the maker's own when a tester has said so in its settings.
    public class AuthenticationService : IAuthenticationService
    {
        public const string InternalKey = "AuthenticationService.IsInternal";

        public bool IsAuthenticated { get; private set; }
        public event Action<IAuthenticationService>? Updated;

        public void Refresh()
        {
            bool isInternal = Prefs.Int(InternalKey) == 1;
            if (isInternal == IsAuthenticated) return;
            IsAuthenticated = isInternal;
            Updated?.Invoke(this);
        }
    }
}

namespace Vorel.Authentication.Initialization
{
    using Vorel.Authentication.Services;

    public class AuthenticationInitializer : ModuleInitializer
    {
        public override void InitializeModule()
        {
            var service = CreateService();
            service.Refresh();
            CoreServices.Set<IAuthenticationService>(service);
            OnSuccess();
        }

        public override bool IsModuleInitialized() => CoreServices.Get<IAuthenticationService>() != null;
        public static IAuthenticationService CreateService() => new AuthenticationService();
    }
}
