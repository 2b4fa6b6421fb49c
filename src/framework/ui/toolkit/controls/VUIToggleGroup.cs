using Engine.Canvases;

namespace Vorel.UI;

/// <summary>Reports which of its toggles is on.</summary>
public class VUIToggleGroup : ToggleGroup
{
    [Stored] public List<Toggle> _toggles = [];
    Toggle? _selectedToggle;
    Action<Toggle?>? _activeToggleChanged;

    public event Action<Toggle?>? ActiveToggleChanged { add => _activeToggleChanged += value; remove => _activeToggleChanged -= value; }

    protected override void OnCreated()
    {
        // toggles listed in the template
        foreach (var toggle in _toggles) Register(toggle);
    }

    void Register(Toggle toggle)
    {
        toggle.Group = this;
        toggle.Changed.Add(OnChanged);
    }

    public void AddToggle(Toggle? toggle)
    {
        if (toggle == null || _toggles.Contains(toggle)) return;
        Register(toggle);
        _toggles.Add(toggle);
    }

    public void RemoveToggle(Toggle? toggle)
    {
        if (toggle == null || !_toggles.Remove(toggle)) return;
        toggle.Group = null;
        toggle.Changed.Remove(OnChanged);
    }

    public Toggle? GetActiveToggle() => _toggles.Find(toggle => toggle != null && toggle.IsOn);

    void OnChanged(bool value)
    {
        var active = GetActiveToggle();
        if (active == _selectedToggle) return;
        _selectedToggle = active;
        OnActiveToggleChanged(active);
    }

    public void OnActiveToggleChanged(Toggle? toggle) => _activeToggleChanged?.Invoke(toggle);
}
