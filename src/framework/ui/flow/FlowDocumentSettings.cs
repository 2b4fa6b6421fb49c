using System.Xml.Linq;

namespace Vorel.Flow;

/// <summary>Settings for all views, from the root element of the flow document. An attribute missing in a later document keeps its value.</summary>
static class FlowDocumentSettings
{
    public static bool ClearActionQueue, HasOverlayOffset;
    public static float Loading, Overlay, OverlayOffset, Popup, PopupOffset;

    static FlowDocumentSettings()
    {
        Reset();
        Statics.OnReset(Reset);
    }

    static void Reset()
    {
        ClearActionQueue = true;
        HasOverlayOffset = false;
        Loading = -75;
        Overlay = -2.9f;
        OverlayOffset = 0;
        Popup = -3;
        PopupOffset = -1;
    }

    public static void Read(XElement root)
    {
        ClearActionQueue = FlowXml.Bool(root, "clearActionQueue", ClearActionQueue);
        Loading = FlowXml.Float(root, "loadingDepth", Loading);
        Overlay = FlowXml.Float(root, "overlayDepth", Overlay);
        Popup = FlowXml.Float(root, "popupDepth", Popup);
        PopupOffset = FlowXml.Float(root, "popupDepthOffset", PopupOffset);
        HasOverlayOffset |= root.Attribute("overlayOffset") != null;
        OverlayOffset = FlowXml.Float(root, "overlayOffset", OverlayOffset);
    }
}
