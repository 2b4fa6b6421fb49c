using Engine.Canvases;
using Vorel.UI.Navigation;
using Vorel.UI.Utilities;

namespace Vorel.UI.Layouts;

[Flags]
public enum LayoutComponentMask { AspectRatioFitter = 1, CanvasScalar = 2, ContentSizeFitter = 4, LayoutElement = 8, LayoutGroup = 16, Default = int.MaxValue }

/// <summary>Freezes a layout: disables its layout components once a layout pass is complete.</summary>
public class LayoutFinalizer : Component
{
    [Stored] public LayoutComponentMask _componentsMask = LayoutComponentMask.Default;
    [Stored] public bool _includeChildren, _includeSelf = true;
    [Stored] public NavigationLayout? _navigationLayout;
    CanvasElementEvents _canvasElementEvents = null!;

    protected override void OnCreated() => _canvasElementEvents = Node.Get<CanvasElementEvents>() ?? Node.Add<CanvasElementEvents>();
    protected override void OnEnabled() => _canvasElementEvents.LayoutCompleted += FinalizeLayout;
    protected override void OnDisabled() => _canvasElementEvents.LayoutCompleted -= FinalizeLayout;

    public void FinalizeLayout()
    {
        DisableComponents<AutoSize>(LayoutComponentMask.AspectRatioFitter, static fit => fit.AspectRatio > 0);
        DisableComponents<AutoSize>(LayoutComponentMask.ContentSizeFitter, static fit => fit.AspectRatio <= 0);
        DisableComponents<PreferredSize>(LayoutComponentMask.LayoutElement, static _ => true);
        DisableComponents<LayoutContainer>(LayoutComponentMask.LayoutGroup, static _ => true);
    }

    void DisableComponents<T>(LayoutComponentMask flag, Func<T, bool> predicate) where T : Component
    {
        if (IsFlagSet(_componentsMask, flag)) SetBehavioursEnabled(Node, false, _includeChildren, _includeSelf, predicate);
    }

    public static bool IsFlagSet(LayoutComponentMask mask, LayoutComponentMask flag) => (mask & flag) == flag;

    public static void SetBehavioursEnabled<T>(Node root, bool isEnabled, bool includeChildren, bool includeSelf) where T : Component =>
        SetBehavioursEnabled<T>(root, isEnabled, includeChildren, includeSelf, static _ => true);

    static void SetBehavioursEnabled<T>(Node root, bool isEnabled, bool includeChildren, bool includeSelf, Func<T, bool> predicate) where T : Component
    {
        foreach (var it in includeChildren ? root.FindAll<T>(includeInactive: true) : root.Components.OfType<T>().ToArray())
            if ((includeSelf || it.Node != root) && predicate(it)) it.Enabled = isEnabled;
    }
}
