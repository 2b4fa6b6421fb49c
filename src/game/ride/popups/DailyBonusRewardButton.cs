namespace Velmora;

/// <summary>The button of a reward box, which shrinks a little while pressed.</summary>
public class DailyBonusRewardButton : VelmoraUIButton
{
    [Stored] public BouncyScale? m_BouncyScale;

    Vector3 m_StartLocalScale = Vector3.One;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_StartLocalScale = Node.LocalScale;
    }

    public override bool OnButtonDown()
    {
        if (IsEnabled && m_BouncyScale != null) m_BouncyScale.Initialize(true);
        return base.OnButtonDown();
    }

    public override void OnButtonCancel()
    {
        base.OnButtonCancel();
        if (m_BouncyScale is { ItemToScale: { } item }) item.LocalScale = m_StartLocalScale;
    }
}
