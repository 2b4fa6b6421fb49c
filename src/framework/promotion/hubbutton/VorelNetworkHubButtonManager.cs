using Vorel.Patterns.Observer;

namespace Vorel.VorelNetwork.Hub.Button;

/// The little button to the maker's other games. A screen names its place; the manager decides whether the button comes.
public class VorelNetworkHubButtonManager : SubjectObserver
{
    public const string MODULE_NAME = "VorelNetworkHubButtonManager";

    static VorelNetworkHubButtonManager? m_Instance;
    static VorelNetworkHubButtonManager() => Statics.OnReset(() => m_Instance = null);

    public static bool IsInstanceNull => m_Instance == null;

    public static VorelNetworkHubButtonManager Instance
    {
        get
        {
            if (m_Instance != null) return m_Instance;
            var node = new Node(MODULE_NAME);
            m_Instance = node.Add<VorelNetworkHubButtonManager>();
            node.Persist();
            return m_Instance;
        }
    }

    public void ShowHubButton(string location, Node? parentObject) { }
    public void RemoveVorelNetworkHubButton(bool clearCache) { }
    public bool IsVorelNetworkHubButtonVisible() => false;
}
