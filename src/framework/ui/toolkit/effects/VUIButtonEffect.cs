using Vorel.UI.Configurations;
using Vorel.UI.Initialization;

namespace Vorel.UI;

/// <summary>Base class for effects of the button on the same node.</summary>
public class VUIButtonEffect : Component
{
    [Stored] public string ConfigID = "";
    protected IVUIButton? Button;

    protected override void OnCreated()
    {
        Button = Node.Get<IVUIButton>();
        VUIInitializer.ConfigurationUpdated += OnConfigurationUpdated;
        if (VUIInitializer.Configuration != null) OnConfigurationUpdated(VUIInitializer.Configuration);
    }

    protected override void OnEnabled()
    {
        if (Button == null) return;
        Button.Deselected += OnButtonDeselected;
        Button.Pressed += OnButtonPressed;
        Button.Released += OnButtonReleased;
        Button.Selected += OnButtonSelected;
    }

    protected override void OnDisabled()
    {
        if (Button == null) return;
        Button.Deselected -= OnButtonDeselected;
        Button.Pressed -= OnButtonPressed;
        Button.Released -= OnButtonReleased;
        Button.Selected -= OnButtonSelected;
    }

    protected override void OnDestroyed()
    {
        Button = null;
        VUIInitializer.ConfigurationUpdated -= OnConfigurationUpdated;
    }

    public virtual void OnButtonDeselected(IVUIButton button) { }
    public virtual void OnButtonPressed(IVUIButton button) { }
    public virtual void OnButtonReleased(IVUIButton button) { }
    public virtual void OnButtonSelected(IVUIButton button) { }
    public virtual void OnConfigurationUpdated(VorelUIConfiguration? config) { }
}
