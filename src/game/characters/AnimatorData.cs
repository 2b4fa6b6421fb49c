namespace Velmora;

/// <summary>Animator parameters that a horse's code sets. Hashes are computed on first use and cached.</summary>
public class AnimatorData
{
    public const string ANIMATOR_PARAM_SPEED = "Speed";
    public const int DEFAULT_ANIM_FRAME_RATE = 30;
    public const float IDLE_SPEED_THRESHOLD = 0.2f;      // below this, a ridden horse stands still

    /// <summary>Speeds at which the clips of the plain gaits play at their normal rate.</summary>
    public float m_NeutralWalk = 3, m_NeutralTrot = 6, m_NeutralGallop = 12;

    int m_SpeedHash;
    public int SpeedHash => Hash(ref m_SpeedHash, ANIMATOR_PARAM_SPEED);

    protected static int Hash(ref int cached, string parameter) => cached != 0 ? cached : cached = Maths.HashOf(parameter);
}
