namespace Vorel.Authentication.Services;

/// Tells whether this is one of the maker's own devices.
public interface IAuthenticationService
{
    bool IsAuthenticated { get; }
    event Action<IAuthenticationService> Updated;
    void Refresh();
}
