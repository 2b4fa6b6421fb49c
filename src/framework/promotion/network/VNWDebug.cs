using Engine.Canvases;
using Vorel.Advertising.Debugging;

namespace Vorel.VorelNetwork;

/// <summary>Debug panel for developers.</summary>
public sealed class VNWDebug : Component
{
    [Stored] public Node? m_DebugMenu;
    [Stored] public Button? m_CloseButton, m_RemoveUserIdButton, m_ConsoleButton;
    [Stored] public Label? m_UserIdText;

    protected override void OnCreated()
    {
        m_DebugMenu?.Active = false;
        m_ConsoleButton?.Clicked.Add(static () => AdvertisementConsole.SetToggleButtonVisibility(true));
    }
}

public sealed class VNCloudStorageDebugButtons : Component;
