namespace Vorel.Authentication.Services;

/// <summary>Tells whether this is one of the publisher's own devices.</summary>
public interface IAuthenticationService
{
    bool IsAuthenticated { get; }
    event Action<IAuthenticationService> Updated;
    void Refresh();
}
