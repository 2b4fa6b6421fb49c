namespace Velmora.Stage;

/// <summary>Dims the screen behind a popup. The touch blocker comes and goes at once; this overlay fades.</summary>
sealed class DimOverlay : Component
{
    const float FadeTime = 0.2f;

    [Stored] public float m_Darkness = 0.5f;

    Node? sheet;
    float darkness;

    public static void Add(Node sheet, float darkness)
    {
        var it = Prompt.MakeSheet("Dusk", 0);
        it.SetParent(sheet);
        it.LocalScale = Vector3.One;
        it.Add<DimOverlay>().m_Darkness = darkness;
    }

    protected override void OnFrame()
    {
        if (sheet == null)
        {
            sheet = Node.Parent!;
            Node.SetParent(sheet.Parent);                            // outlives it to fade out
        }
        bool isWanted = sheet is { Exists: true, ActiveInTree: true };
        if (isWanted) Node.LocalPosition = sheet.LocalPosition;
        float next = Maths.Towards(darkness, isWanted ? m_Darkness : 0, m_Darkness / FadeTime * Time.RealDelta);
        if (next == darkness) return;
        darkness = next;
        var material = Node.Get<Renderer>()!.Material;
        material.Tint = material.Tint with { A = next };
    }
}
