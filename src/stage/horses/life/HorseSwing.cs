namespace Velmora.Stage;

/// <summary>Lets mane, forelock and tail swing: every bone of the hair is a damped spring, pushed by the wind, its own weight and the way its root moves.
/// The wind is the one that the game gives to the pieces of hair.</summary>
sealed class HorseSwing : Component
{
    const float WindShare = 0.20f, Lift = 0.42f, Strongest = 70, Weight = 3.5f, Drag = 0.05f, MostBend = 1.15f, LongestStep = 1 / 40f;

    /// <summary>In the order of the chains, a parent before its child.</summary>
    [Stored] public Node[] m_Bones = [];
    [Stored] public Vector3[] m_Along = [];
    [Stored] public float[] m_Stiffness = [];
    [Stored] public Hair[] m_Pieces = [];
    [Stored] public Node? m_Horse;

    Vector3[] bend = [], spin = [], places = [], speeds = [];
    float clock;
    bool isNew = true;

    protected override void OnCreated()
    {
        bend = new Vector3[m_Bones.Length];
        spin = new Vector3[m_Bones.Length];
        places = new Vector3[m_Bones.Length];
        speeds = new Vector3[m_Bones.Length];
    }

    [Pausable] protected override void OnLateFrame()
    {
        float delta = MathF.Min(Time.Delta, 0.1f);
        if (delta <= 0) return;
        clock += delta;
        var wind = Wind();
        for (int i = 0; i < m_Bones.Length; i++) Swing(i, wind, delta);
        isNew = false;
    }

    Vector3 Wind()
    {
        foreach (var piece in m_Pieces)
        {
            if (piece is not { Exists: true } || !piece.Enabled) continue;
            var wind = Mild(piece.Wind) * WindShare;
            return wind + V(0, wind.Length() * Lift, 0) + Mild(piece.RandomWind) * WindShare * 0.5f;
        }
        return default;
    }

    // The game blows from a place in the world; a horse far from it would lose its hair.
    static Vector3 Mild(Vector3 wind) => wind.Length() is > Strongest and var force ? wind * (Strongest / force) : wind;

    void Swing(int i, Vector3 wind, float delta)
    {
        var bone = m_Bones[i];
        var parent = bone.Parent!;
        // the axes that the body has here, whatever the node's own are
        var body = parent.Name == Bone.Names[Bone.Head] ? parent.Rotation * Quaternion.Conjugate(HorseRig.HeadTurn) : parent.Rotation;
        var back = Quaternion.Conjugate(body);

        var place = m_Horse!.ToLocal(bone.Position);
        var speed = isNew ? default : (place - places[i]) / delta;
        var jolt = isNew ? default : Vector3.Transform((speeds[i] - speed) / delta, m_Horse.Rotation);
        (places[i], speeds[i]) = (place, speed);
        if (jolt.Length() > 60) jolt *= 60 / jolt.Length();

        float flutter = Noise(i * 3.1f, clock * 2.3f) - 0.5f;
        var push = wind * (1 + flutter * 0.9f) + jolt * Drag + V(flutter * 0.8f * wind.Length(), 0, 0)
            + (Vector3.Transform(Vector3.UnitY, body) - Vector3.UnitY) * Weight + V(MathF.Sin(clock * 1.1f + i) * 0.25f, 0, 0);
        push = Vector3.Transform(push, back);

        float left = delta;
        while (left > 0)
        {
            float step = MathF.Min(left, LongestStep);
            left -= step;
            var along = Vector3.Transform(m_Along[i], Turn(bend[i]));
            spin[i] += (Vector3.Cross(along, push) - bend[i] * m_Stiffness[i] - spin[i] * 5) * step;
            bend[i] += spin[i] * step;
        }
        float length = bend[i].Length();
        if (length > MostBend) bend[i] *= MostBend / length;
        bone.LocalRotation = Quaternion.Conjugate(parent.Rotation) * body * Turn(bend[i]);
    }

    static Quaternion Turn(Vector3 bend)
    {
        float angle = bend.Length();
        return angle < 1e-4f ? Quaternion.Identity : Quaternion.CreateFromAxisAngle(bend / angle, angle);
    }
}
