namespace Velmora.Stage;

/// <summary>The ride camera always looks at the rider, so a change of lane would throw the whole picture aside in one frame.
/// This node below it turns after it, softly; what it carries sees the rider lean out first and the road follow.</summary>
sealed class SteadyView : Component
{
    const float Quickness = 17, Cut = 0.9f;      // a second, twice in a row; a turn beyond this cosine is a new framing

    Quaternion first = Quaternion.Identity, second = Quaternion.Identity;

    protected override void OnLateFrame()
    {
        var wanted = Node.Parent!.Rotation;
        if (Vector3.Dot(Vector3.Transform(Vector3.UnitZ, wanted), Vector3.Transform(Vector3.UnitZ, second)) < Cut) first = second = wanted;
        float part = 1 - MathF.Exp(-Quickness * Time.Delta);
        first = Quaternion.Slerp(first, wanted, part);
        second = Quaternion.Slerp(second, first, part);
        Node.Rotation = second;
    }
}
