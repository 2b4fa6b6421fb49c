using Engine.Canvases;
using Vorel.Advertising;
using Vorel.TouchInput;
using Vorel.UI.Components;

namespace Vorel.VorelNetwork.Hub.Button;

/// <summary>The part of the button that is tapped.</summary>
public sealed class VorelNetworkHubButtonUI : UIButton
{
    public override void OnButtonFire()
    {
        if (AdvertisementHelper.IsAttemptingToShowAd) return;
        base.OnButtonFire();
        VorelNetworkHubButtonManager.Instance.OpenVorelNetworkHub();
        TouchManager.Current?.CancelAllTouches();
    }
}

/// <summary>The canvas version of the button.</summary>
public sealed class VorelNetworkHubButtonCanvas : VorelNetworkHubButton
{
    [Stored] public FlatCollider? _buttonCollider2D;
    [Stored] public Image? _buttonImage;

    public FlatCollider? ButtonCollider2D => _buttonCollider2D;
    public override float ButtonColliderWidth => ButtonCollider2D?.Bounds.Size.X ?? 0;
    public override Material? ButtonRendererMaterial => _buttonImage?.Material;
    protected override void AssignRenderer() => _buttonImage = _buttonImage ?? m_Button.Node.Get<Image>();

    protected override void RefreshRenderer()
    {
        if (_buttonImage == null) return;
        _buttonImage.Enabled = false;
        _buttonImage.Enabled = true;
    }
}
