using Vorel.Audio;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>Sends a spark from each petal to the meter, which grows when the spark arrives.</summary>
public class PetalUIDisplay : Component
{
    [Stored] public PetalMeter? m_PetalMeter;
    [Stored] public SteeredParticles? m_PetalTrailSteering;
    [Stored] public BouncyScale? m_UIBounce;
    [Stored] public Particles? m_PayoffParticles;
    [Stored] public Sound? m_BurstSFX;

    readonly PendingTotals m_PetalCountQueue = new("Last petal count in queue does not match the expected count.");
    int m_PetalGoal;
    UIPanel? m_Panel;

    protected override void OnCreated()
    {
        if (m_PetalMeter != null) m_PetalTrailSteering?.Initialize(m_PetalMeter.Node.Position, false, null, RefreshMeter, null);
        m_Panel = Node.Find<UIPanel>(true);
        if (m_Panel != null) m_Panel.PanelAnimationComplete += MoveTarget;
    }

    protected override void OnDestroyed()
    {
        if (m_Panel is { } panel) panel.PanelAnimationComplete -= MoveTarget;
    }

    void MoveTarget(bool isHidden)
    {
        if (m_PetalMeter != null) m_PetalTrailSteering?.SetTarget(m_PetalMeter.Node.Position);
    }

    public void Initialize(int petalGoal, float petalMultiplier, bool isEndless)
    {
        m_PetalCountQueue.Reset(0);
        m_PetalGoal = petalGoal;
        m_PetalMeter?.Initialize(0, petalGoal, petalMultiplier);
        m_UIBounce?.Initialize(false);
    }

    public void DisplayPetalUI(Vector3 worldPosition, int petalCount)
    {
        m_PetalCountQueue.Add(petalCount);
        if (m_PetalTrailSteering != null && MeterHelper.TryWorldToGui(worldPosition, out Vector3 position)) m_PetalTrailSteering.Emit(position, 1);
        else RefreshMeter([]);
    }

    public void UpdatePetalCount(int petalCount)
    {
        m_PetalCountQueue.Reset(petalCount);
        RefreshMeter([]);
    }

    void RefreshMeter(object[] parameters)
    {
        m_PetalMeter?.UpdateMeter(m_PetalCountQueue.Next(), m_PetalGoal);
        m_UIBounce?.StartBounce(null);
    }

    public void PlayPayoffParticles()
    {
        m_PayoffParticles?.Play();
        if (m_BurstSFX != null) AudioManager.Current?.PlaySFX(m_BurstSFX);
    }
}
