namespace Velmora.Stage;

/// <summary>The horse's shadow falls on the ground below it.</summary>
sealed class HorseShade : Component
{
    const float RoadHeight = 0.1f;      // a rider on the road counts as this high above the track's ground
    const float Dark = 0.36f;

    static readonly Property plane = "_Plane", dark = "_Dark";

    /// <summary>A node that lies on the ground. Without one it is where the rider says, or where the horse stands.</summary>
    [Stored] public Node? m_Ground;

    Node? horse;
    IRunner? runner;
    HorseVeil? veil;

    protected override void OnCreated()
    {
        horse = Node.FindUp<CharacterBehaviour>()?.Node;
        runner = Node.FindUp<IRunner>();
        veil = horse?.Get<HorseVeil>();
    }

    protected override void OnLateFrame()
    {
        var ground = m_Ground ?? horse ?? Node;
        Vector3 place = ground.Position, up = ground.Up;
        if (m_Ground == null && runner != null)
        {
            place.Y -= MathF.Max(0, runner.Height - RoadHeight);
            up = runner.Slope.Up;
        }
        if (Node.Get<Renderer>() is not { SharedMaterial: not null } renderer) return;
        renderer.Material.Set(plane, new Vector4(up, Vector3.Dot(up, place) + 0.01f));
        renderer.Material.Set(dark, Dark * (veil?.Shown ?? 1));      // it fades with the horse and does not flicker either
    }
}
