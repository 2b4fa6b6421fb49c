namespace Velmora.Stage;

/// <summary>Dims the screen behind a popup. The touch blocker comes and goes at once; this overlay fades.</summary>
sealed class DimOverlay : Component
{
    const float FadeTime = 0.2f;

    [Stored] public float Darkness = 0.5f;

    Node? blocker;
    float currentDarkness;

    public static void Add(Node blocker, float darkness)
    {
        var it = Prompt.MakeFullScreenQuad("Dusk", 0);
        it.SetParent(blocker);
        it.LocalScale = Vector3.One;
        it.Add<DimOverlay>().Darkness = darkness;
    }

    protected override void OnFrame()
    {
        if (blocker == null)
        {
            blocker = Node.Parent!;
            Node.SetParent(blocker.Parent);                          // outlives it to fade out
        }
        bool isWanted = blocker is { Exists: true, ActiveInTree: true };
        if (isWanted) Node.LocalPosition = blocker.LocalPosition;
        float next = Maths.Towards(currentDarkness, isWanted ? Darkness : 0, Darkness / FadeTime * Time.RealDelta);
        if (next == currentDarkness) return;
        currentDarkness = next;
        var material = Node.Get<Renderer>()!.Material;
        material.Tint = material.Tint with { A = next };
    }
}
