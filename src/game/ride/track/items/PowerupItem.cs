namespace Velmora;

/// <summary>A rotating coin that shows the horse's power.</summary>
public class PowerupItem : PathItem
{
    [Stored] public Node? m_RotationAnchor;
    [Stored] public float m_RotationSpeed = 100;

    public override void Initialize()
    {
        base.Initialize();
        if (m_RotationAnchor == null) m_RotationAnchor = m_Item;
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (m_RotationAnchor != null) m_RotationAnchor.Angles += new Vector3(0, m_RotationSpeed * Time.Delta, 0);
    }

    /// <summary>Affects all power-up items, as they share their material.</summary>
    public void SetTexture(Texture mainTexture) => m_RotationAnchor?.Get<Renderer>()?.SharedMaterial?.Texture = mainTexture;
}
