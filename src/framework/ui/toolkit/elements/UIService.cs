namespace Vorel.UI;

public interface IShowable
{
    event Action<IShowable>? Shown;
    void Show();
}

public interface IHideable
{
    event Action<IHideable>? Hidden;
    void Hide();
}

public interface IUIElement : IShowable, IHideable
{
    string ID { get; }
}

/// <summary>An area of the screen claimed by an element.</summary>
public interface IScreenSpaceReservation
{
    string ID { get; }
    Rect Area { get; }
}

public interface IUIService
{
    void Add(IUIElement element);
    void Add(IScreenSpaceReservation reservation);
    IUIElement? Get(string id);
    List<IUIElement> GetAllRegisteredElements();
    IReadOnlyCollection<IScreenSpaceReservation> GetScreenSpaceReservations();
    void Hide(IUIElement element);
    void Hide(IList<IUIElement> elements);
    void HideAll();
    void HideAllExcept(IList<IUIElement> exceptions);
    void Remove(IUIElement element);
    void Remove(IScreenSpaceReservation reservation);
    void Show(IUIElement element);
    void Show(IList<IUIElement> elements);
    void ShowAll();
}

/// <summary>Registry of the UI elements, and of the screen areas they claim, by ID.</summary>
public sealed class UIService : IUIService, IDisposable
{
    readonly List<IUIElement> _elements = [];
    readonly Dictionary<string, IScreenSpaceReservation> _screenSpaceReservations = new(StringComparer.OrdinalIgnoreCase);

    public void Add(IUIElement element)
    {
        ArgumentNullException.ThrowIfNull(element);
        _elements.Add(element);
    }

    public void Remove(IUIElement element)
    {
        ArgumentNullException.ThrowIfNull(element);
        _elements.Remove(element);
    }

    public void Add(IScreenSpaceReservation reservation)
    {
        ArgumentNullException.ThrowIfNull(reservation);
        _screenSpaceReservations.Add(reservation.ID, reservation);
    }

    public void Remove(IScreenSpaceReservation reservation)
    {
        ArgumentNullException.ThrowIfNull(reservation);
        _screenSpaceReservations.Remove(reservation.ID);
    }

    public bool RefreshOccupiedSpace(IScreenSpaceReservation reservation)
    {
        ArgumentNullException.ThrowIfNull(reservation);
        if (!_screenSpaceReservations.ContainsKey(reservation.ID)) return false;
        _screenSpaceReservations[reservation.ID] = reservation;
        return true;
    }

    public IUIElement? Get(string id)
    {
        ArgumentNullException.ThrowIfNull(id);
        return _elements.Find(element => string.Equals(element?.ID, id, StringComparison.OrdinalIgnoreCase));
    }

    public List<IUIElement> GetAllRegisteredElements() => [.. _elements];
    public IReadOnlyCollection<IScreenSpaceReservation> GetScreenSpaceReservations() => _screenSpaceReservations.Values;

    public void Show(IUIElement element)
    {
        ArgumentNullException.ThrowIfNull(element);
        element.Show();
    }

    public void Hide(IUIElement element)
    {
        ArgumentNullException.ThrowIfNull(element);
        element.Hide();
    }

    public void Show(IList<IUIElement> elements)
    {
        ArgumentNullException.ThrowIfNull(elements);
        foreach (var element in elements.ToArray()) Show(element);
    }

    public void Hide(IList<IUIElement> elements)
    {
        ArgumentNullException.ThrowIfNull(elements);
        foreach (var element in elements.ToArray()) Hide(element);
    }

    public void ShowAll() => Show(GetAllRegisteredElements());

    public void HideAll()
    {
        foreach (var element in GetAllRegisteredElements()) element?.Hide();
    }

    public void HideAllExcept(IList<IUIElement> exceptions)
    {
        ArgumentNullException.ThrowIfNull(exceptions);
        foreach (var element in _elements.Except(exceptions).ToArray()) element?.Hide();
    }

    public void Dispose()
    {
        _elements.Clear();
        _screenSpaceReservations.Clear();
    }
}
