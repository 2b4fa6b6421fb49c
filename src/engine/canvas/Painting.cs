namespace Engine.Canvases;

/// <summary>After the layout: says each graphic its place in the order, what fades it and which window it is seen through.</summary>
static class Painting
{
    static int order;

    internal static void Walk()
    {
        order = short.MinValue;
        foreach (var canvas in Canvas.Sorted())
        {
            canvas.Graphics.Clear();
            Walk(canvas.Node, canvas, 1, true, null);
        }
    }

    static void Walk(Node node, Canvas canvas, float shade, bool isOpen, Sheet? window)
    {
        var outer = window;
        for (int i = 0; i < node.ComponentList.Count; i++)
        {
            var it = node.ComponentList[i];
            if (!it.IsUp) continue;
            switch (it)
            {
                case Group group:
                    shade *= Math.Clamp(group.Alpha, 0, 1);
                    isOpen &= group.TakesTaps;
                    break;
                case Window hole: window = hole.Outline(outer); break;
                case Choice choice: choice.Watch(); break;
            }
        }
        for (int i = 0; i < node.ComponentList.Count; i++)
        {
            if (node.ComponentList[i] is not Graphic { IsUp: true } it) continue;
            it.Canvas = canvas;
            it.Shade = shade;
            it.IsOpen = isOpen;
            it.Window = outer;
            it.Order = order = Math.Min(order + 1, short.MaxValue);
            canvas.Graphics.Add(it);
        }
        for (int i = 0; i < node.ChildList.Count; i++)
            if (node.ChildList[i].Active) Walk(node.ChildList[i], canvas, shade, isOpen, window);
    }

    /// <summary>The topmost graphic that takes taps at this place of the window.</summary>
    internal static Graphic? At(Vector2 screen)
    {
        var all = Canvas.Sorted();
        for (int c = all.Count - 1; c >= 0; c--)
        {
            if (all[c].Graphics.Count == 0) continue;
            var ray = all[c].RayAt(screen);
            for (int i = all[c].Graphics.Count - 1; i >= 0; i--)
            {
                var it = all[c].Graphics[i];
                if (it.TakesTaps && it.IsOpen && it.IsLive && Meets(it, ray)) return it;
            }
        }
        return null;
    }

    static bool Meets(Graphic it, Ray ray)
    {
        if (Point(it.Node, ray) is not { } point || !it.Node.Rect!.Area.Has(new(point.X, point.Y))) return false;
        return it.Window?.Has(it.Node.ToWorld(point)) ?? true;
    }

    /// <summary>Where a ray goes through the plane of a node, in the node's own space.</summary>
    internal static Vector3? Point(Node node, Ray ray)
    {
        Vector3 from = node.ToLocal(ray.From), to = node.ToLocal(ray.From + ray.Direction);
        float step = to.Z - from.Z;
        return MathF.Abs(step) < 1e-9f ? null : from + (to - from) * (-from.Z / step);
    }
}
