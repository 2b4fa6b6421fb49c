namespace Velmora.Stage;

/// The horse's shadow falls on the ground below it.
sealed class HorseShade : Component
{
    static readonly Property plane = "_Plane";

    /// A node that lies on the ground; without one the horse itself stands on it.
    [Stored] public Node? m_Ground;

    Node? horse;

    protected override void OnCreated() => horse = Node.FindUp<CharacterBehaviour>()?.Node;

    protected override void OnLateFrame()
    {
        var ground = m_Ground.Alive() ?? horse.Alive() ?? Node;
        if (Node.Get<Renderer>() is { SharedMaterial: not null } renderer)
            renderer.Material.Set(plane, new Vector4(ground.Up, Vector3.Dot(ground.Up, ground.Position) + 0.01f));
    }
}
