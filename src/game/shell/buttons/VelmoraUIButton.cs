using Vorel.Flow;
using Vorel.Sprites;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>The game's default button: its icon changes while it is pressed, and it may trigger an action.</summary>
public class VelmoraUIButton : UIButton
{
    [Stored] public string m_IconUpSpriteName = "", m_IconDownSpriteName = "";
    [Stored] public bool m_IsActionButton;

    public override bool OnButtonDown()
    {
        if (!base.OnButtonDown()) return false;
        SwitchIconSprite(m_IconDownSpriteName);
        return true;
    }

    public override void OnButtonUp()
    {
        base.OnButtonUp();
        SwitchIconSprite(m_IconUpSpriteName);
    }

    public override void OnButtonFire()
    {
        base.OnButtonFire();
        if (m_IsActionButton && !string.IsNullOrEmpty(ActionKey)) FlowManager.Instance.TriggerAction(ActionKey);
    }
}

/// <summary>Switches several sprites with the state of one button.</summary>
public class MultiSpriteButton : UIButton
{
    [Record]
    public struct sDownStateSpriteData
    {
        [Stored] public VorelSprite? m_Sprite;
        [Stored] public string m_ButtonUpName, m_ButtonDownName;
    }

    [Stored] public List<sDownStateSpriteData> m_Sprites = [];

    void Switch(bool isDown)
    {
        foreach (var it in m_Sprites)
            if (it.m_Sprite != null) it.m_Sprite.SwitchSprite(isDown ? it.m_ButtonDownName : it.m_ButtonUpName);
    }

    public override void RefreshVisualStartState()
    {
        base.RefreshVisualStartState();
        Switch(!IsEnabled);
    }

    public override bool OnButtonDown()
    {
        if (IsActive && IsEnabled) Switch(true);
        return base.OnButtonDown();
    }

    public override void OnButtonUp()
    {
        if (IsActive && IsEnabled) Switch(false);
        base.OnButtonUp();
    }

    public override void OnButtonFire()
    {
        Switch(false);
        base.OnButtonFire();
    }

    public override void OnButtonCancel()
    {
        if (IsEnabled) Switch(false);
        base.OnButtonCancel();
    }
}

/// <summary>Switches the icon itself with the state.</summary>
public class CustomIconSpriteUIButton : ActionUIButton
{
    public override void RefreshVisualStartState()
    {
        base.RefreshVisualStartState();
        Sprite = IconSprite;
    }
}
