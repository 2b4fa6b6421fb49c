// A bright strip that sweeps over an object from right to left.
using Vorel.Utilities;

namespace Velmora;

public abstract class SheenAnimationBase : Component
{
    public const float SHEEN_BASE_SPEED = 300;

    [Stored] public MeshRenderer? m_Mesh;
    [Stored] public Node? m_ParentTransform;
    [Stored] public float m_Speed = 1;

    protected Vector3 m_StartAnimationPosition, m_EndAnimationPosition, m_CurrentSheetPosition;
    protected float m_MaxWidth;

    protected override void OnCreated()
    {
        if (m_Mesh?.Mesh is { } mesh)
        {
            var corner = mesh.Bounds.Max - m_Mesh.Node.Position;
            m_MaxWidth = new Vector2(corner.X, corner.Y).Length();
        }
        FindPoints();
        ResetPosition();
        Node.Position = m_CurrentSheetPosition;
    }

    protected void FindPoints()
    {
        var center = (m_ParentTransform ?? Node).Position with { Z = Node.Position.Z };
        m_StartAnimationPosition = center + new Vector3(m_MaxWidth, 0, 0);
        m_EndAnimationPosition = center - new Vector3(m_MaxWidth, 0, 0);
    }

    protected void Advance() => m_CurrentSheetPosition =
        new(m_CurrentSheetPosition.X - m_Speed * SHEEN_BASE_SPEED * Time.Delta, m_StartAnimationPosition.Y, Node.Position.Z);

    protected void ResetPosition() => m_CurrentSheetPosition = m_StartAnimationPosition;
    protected bool HasPassed => m_CurrentSheetPosition.X < m_EndAnimationPosition.X;
}

/// <summary>Sweeps repeatedly, with a pause in between. Follows its parent.</summary>
public class SheenAnimation : SheenAnimationBase
{
    public const float SHEEN_WAIT_TIME = 10;

    readonly Timer m_Timer = new(SHEEN_WAIT_TIME);

    protected override void OnCreated()
    {
        m_Timer.Start();
        base.OnCreated();
    }

    protected override void OnFrame()
    {
        m_Timer.Update();
        FindPoints();
        m_CurrentSheetPosition = Node.Position;
        Node.Rotation = Quaternion.Identity;
        if (m_Timer.IsDone) Advance();
        else ResetPosition();
        if (HasPassed)
        {
            ResetPosition();
            m_Timer.Restart();
        }
        Node.Position = m_CurrentSheetPosition;
    }
}

/// <summary>Sweeps once when asked.</summary>
public class RockSheenAnimation : SheenAnimationBase
{
    bool m_IsActive;
    Action? m_OnSheenDone;

    public void BeginSheen(Action? onDone)
    {
        m_OnSheenDone = onDone;
        m_IsActive = true;
    }

    protected override void OnFrame()
    {
        if (m_IsActive)
        {
            Advance();
            Node.Position = m_CurrentSheetPosition;
        }
        else ResetPosition();
        if (!HasPassed) return;
        m_IsActive = false;
        ResetPosition();
        Pending.Take(ref m_OnSheenDone)?.Invoke();
    }

    protected override void OnDestroyed() => m_OnSheenDone = null;
}

/// <summary>Makes the rocks shine one after another, each after its own delay.</summary>
public class RockShineController : Component
{
    [Stored] public float m_MinTime = 4, m_MaxTime = 10;
    [Stored] public List<RockSheenAnimation> m_Shines = [];

    readonly Timer m_Timer = new();
    int m_Index;

    protected override void OnCreated()
    {
        m_Timer.OnDone += Shine;
        BeginWait();
    }

    void BeginWait() => m_Timer.Start(Rng.Range(m_MinTime, m_MaxTime));

    [Pausable] protected override void OnFrame() => m_Timer.Update();

    void Shine()
    {
        if (m_Index >= m_Shines.Count) m_Index = 0;
        if (m_Shines.Count > 0) m_Shines[m_Index++].BeginSheen(BeginWait);
    }

    protected override void OnDestroyed() => m_Timer.OnDone -= Shine;
}
