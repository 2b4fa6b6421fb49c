namespace Engine.Canvases;

/// <summary>After the layout, updates the draw order, inherited alpha and clipping of each graphic.</summary>
static class VisualTree
{
    static int order;

    internal static void Update()
    {
        order = short.MinValue;
        foreach (var canvas in Canvas.Sorted())
        {
            canvas.Graphics.Clear();
            Update(canvas.Node, canvas, 1, true, null);
        }
    }

    static void Update(Node node, Canvas canvas, float alpha, bool isReachable, ClipPolygon? clipPolygon)
    {
        var outer = clipPolygon;
        for (int i = 0; i < node.ComponentList.Count; i++)
        {
            var it = node.ComponentList[i];
            if (!it.IsActivated) continue;
            switch (it)
            {
                case CanvasGroup group:
                    alpha *= Math.Clamp(group.Alpha, 0, 1);
                    isReachable &= group.IsHitTestable;
                    break;
                case ClipRect clipRect: clipPolygon = clipRect.GetClipPolygon(outer); break;
                case Control control: control.UpdateVisuals(); break;
            }
        }
        for (int i = 0; i < node.ComponentList.Count; i++)
        {
            if (node.ComponentList[i] is not Graphic { IsActivated: true } it) continue;
            it.Canvas = canvas;
            it.InheritedAlpha = alpha;
            it.IsReachable = isReachable;
            it.ClipPolygon = outer;
            it.Order = order = Math.Min(order + 1, short.MaxValue);
            canvas.Graphics.Add(it);
        }
        for (int i = 0; i < node.ChildList.Count; i++)
            if (node.ChildList[i].Active) Update(node.ChildList[i], canvas, alpha, isReachable, clipPolygon);
    }

    /// <summary>Returns the topmost graphic that accepts taps at this point of the window.</summary>
    internal static Graphic? HitTest(Vector2 screen)
    {
        var all = Canvas.Sorted();
        for (int c = all.Count - 1; c >= 0; c--)
        {
            if (all[c].Graphics.Count == 0) continue;
            var ray = all[c].ScreenToRay(screen);
            for (int i = all[c].Graphics.Count - 1; i >= 0; i--)
            {
                var it = all[c].Graphics[i];
                if (it.IsHitTestable && it.IsReachable && it.IsLive && Hits(it, ray)) return it;
            }
        }
        return null;
    }

    static bool Hits(Graphic it, Ray ray)
    {
        if (IntersectPlane(it.Node, ray) is not { } point || !it.Node.Rect!.LocalBounds.Contains(new(point.X, point.Y))) return false;
        return it.ClipPolygon?.Contains(it.Node.ToWorld(point)) ?? true;
    }

    /// <summary>Intersects a ray with a node's plane, in the node's own space.</summary>
    internal static Vector3? IntersectPlane(Node node, Ray ray)
    {
        Vector3 from = node.ToLocal(ray.Origin), to = node.ToLocal(ray.Origin + ray.Direction);
        float step = to.Z - from.Z;
        return MathF.Abs(step) < 1e-9f ? null : from + (to - from) * (-from.Z / step);
    }
}
