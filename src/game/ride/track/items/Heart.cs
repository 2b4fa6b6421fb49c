namespace Velmora;

/// <summary>A rotating heart that grants an extra life.</summary>
public class Heart : PathItem
{
    [Stored] public float m_RotationSpeed = 100;

    public override float FadeOutTime => 0;

    protected override void OnFrame()
    {
        base.OnFrame();
        m_Item.Angles += new Vector3(0, m_RotationSpeed * Time.Delta, 0);
    }
}
