using Vorel.UI.Components;

namespace Velmora;

/// <summary>The button that starts the ride. Grayed out while the horse is too hungry to run, but still reacts to taps.</summary>
public class StableRunUIButton : UIButton
{
    bool m_CanRun = true;

    public void LowEnergy(bool canRun)
    {
        m_CanRun = canRun;
        base.SwitchSprite(canRun ? ButtonUpSpriteName : ButtonDisableSpriteName);
    }

    public override void SwitchSprite(string name) => base.SwitchSprite(m_CanRun || ButtonDisableSpriteName.Length == 0 ? name : ButtonDisableSpriteName);
}
