using Vorel.UI.Components;

namespace Velmora;

/// <summary>Marks where a debug menu may be placed in a scene. The game shows none.</summary>
public class GUIDebugMenu : Component;
public class GameSceneDebugMenu : GUIDebugMenu;
public class TreetopDebugMenu : GUIDebugMenu;
public class EmberDebug : Component;

/// <summary>A button for video capture, which the game removes.</summary>
public class VideoCaptureMode : UIButton
{
    [Stored] public Node? m_OffscreenAnchor;
    [Stored] public List<Node> m_ObjectsToMoveOffscreen = [], m_ObjectsToHide = [];
    [Stored] public List<Renderer> m_RenderersToHide = [];

    protected override void OnCreated() => Destroy(Node);
}
