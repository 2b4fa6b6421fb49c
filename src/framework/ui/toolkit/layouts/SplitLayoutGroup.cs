using Engine.Canvases;
using Vorel.Extensions;

namespace Vorel.UI.Layouts;

/// <summary>An image in one column and everything else in the other. The image's aspect ratio determines the height.</summary>
public class SplitLayoutGroup : StackLayout
{
    [Stored] public Image? _image;
    [Stored] public Node? _parentRectTransform, _leftTransform, _rightTransform;
    [Stored] public List<Node> _leftChildren = [], _rightChildren = [];
    [Stored] public float _widthRatio = 0.75f, _defaultInverseRatio;
    PreferredSize? _layoutElement;
    Vector2 _imageSize, _remainderSize;
    float _imageAspectRatio;

    float TotalWidth => _parentRectTransform!.Rect!.Size.X;

    protected override void OnCreated()
    {
        _imageAspectRatio = GetNativeImageInverseAspectRatio(_image, _defaultInverseRatio);
        _layoutElement = Node.Get<PreferredSize>();
        Node.Rect!.Resized += RecalculateContainerSize;
    }

    public static float GetNativeImageInverseAspectRatio(Image? image, float defaultRatio) =>
        image != null && image.Sprite is { SourceRect.Width: > 0 } sprite ? sprite.SourceRect.Height / sprite.SourceRect.Width : defaultRatio;

    public void RecalculateContainerSize()
    {
        if (_parentRectTransform == null || _parentRectTransform.Rect is null) return;
        float availableWidth = TotalWidth - Spacing, width = availableWidth * _widthRatio, height = width * _imageAspectRatio;
        (_imageSize, _remainderSize) = (new(width, height), new(availableWidth - width, height));
    }

    protected override void Measure(int axis)
    {
        if (axis == 1)
        {
            RecalculateContainerSize();
            _layoutElement?.Height = _imageSize.Y;
        }
        base.Measure(axis);
    }

    protected override void Arrange(int axis)
    {
        base.Arrange(axis);
        UpdateTransformSizes();
    }

    public static int GetActiveChildrenCount(List<Node> children)
    {
        int count = 0;
        foreach (var child in children) if (child != null && child.ActiveInTree) count++;
        return count;
    }

    public void UpdateTransformSizes()
    {
        if (_parentRectTransform == null || _parentRectTransform.Rect is null) return;
        int activeLeft = GetActiveChildrenCount(_leftChildren), activeRight = GetActiveChildrenCount(_rightChildren);
        int leftCount = _leftChildren.Count, rightCount = _rightChildren.Count;
        if (activeLeft == leftCount && activeRight == rightCount)
        {
            Resize(_imageSize, _remainderSize);
            return;
        }
        // a column without any children would cause a division by zero
        if (activeLeft == 0) { if (rightCount > 0) _widthRatio = (float)activeRight / (rightCount * rightCount); }
        else if (activeRight == 0) _widthRatio = (float)activeLeft / (leftCount * leftCount);
        float totalWidth = TotalWidth, availableWidth = totalWidth - Spacing, width = availableWidth * _widthRatio, height = width * _imageAspectRatio;
        if (activeLeft > 0 && activeRight > 0) Resize(new(width, height), new(availableWidth - width, height));
        else Resize(new(activeLeft > 0 ? totalWidth : 0, height), new(activeRight > 0 ? totalWidth : 0, height));
    }

    void Resize(Vector2 left, Vector2 right)
    {
        _leftTransform?.Rect?.SetSize(left);
        _rightTransform?.Rect?.SetSize(right);
    }
}

/// <summary>Square cells that fill a fixed number of columns.</summary>
public class GridLayoutGroupScaler : Component
{
    [Stored] public Node? _parentRectTransform;
    [Stored] public Vector2 _initialCellSize, _initialSpacing;
    Grid? _layoutGroup;

    protected override void OnCreated()
    {
        _layoutGroup = Node.Get<Grid>();
        if (Node.Rect is { } rect) rect.Resized += UpdateCellSize;
    }

    protected override void OnEnabled() => BackupInitialValues();
    protected override void OnDisabled() => RestoreInitialValues();

    public void BackupInitialValues()
    {
        if (_layoutGroup == null) return;
        if (_initialCellSize.AlmostEquals(Vector2.Zero)) _initialCellSize = _layoutGroup.CellSize;
        if (_initialSpacing.AlmostEquals(Vector2.Zero)) _initialSpacing = _layoutGroup.Spacing;
    }

    public void RestoreInitialValues()
    {
        if (_layoutGroup != null) (_layoutGroup.CellSize, _layoutGroup.Spacing) = (_initialCellSize, _initialSpacing);
    }

    public void UpdateCellSize()
    {
        if (_layoutGroup == null || _parentRectTransform == null || _parentRectTransform.Rect is not { } parent || _layoutGroup.Columns < 1) return;
        int columns = _layoutGroup.Columns;
        float cellSize = parent.Size.X / columns - _layoutGroup.Spacing.X * columns * 0.5f;
        _layoutGroup.CellSize = new(cellSize);
        if (_initialCellSize.X > 0) _layoutGroup.Spacing = _initialSpacing * (cellSize / _initialCellSize.X);
    }
}
