namespace Vorel.UI.Components;

/// <summary>A frame of three pieces. The middle one is stretched or tiled until the frame fits its content.</summary>
public class ScalableBox : Component
{
    const float Tolerance = 1e-3f;                                        // keeps a rounding error from adding a tile
    static readonly Property mainTexture = "_MainTex";

    [Stored] public float ExtraPct = 0.2f;

    /// <summary>Initial size of the content; 0 leaves the frame unchanged.</summary>
    [Stored] public float DefaultSize;
    [Stored] public Node LeftPiece = null!, MiddlePiece = null!, RightPiece = null!, ExpendAnchor = null!;
    [Stored] public bool IsExpendingRight = true, StretchTexture, ExpandVertically;
    float _initialSize, _middleSize;

    protected override void OnFirstFrame()
    {
        _initialSize = SizeOf(LeftPiece) + SizeOf(RightPiece);
        _middleSize = SizeOf(MiddlePiece);
        if (DefaultSize > 0) UpdateBoxSize(DefaultSize);
    }

    float SizeOf(Node piece)
    {
        var size = piece.Find<Renderer>()?.Bounds.Size ?? Vector3.Zero;
        return ExpandVertically ? size.Y : size.X;
    }

    public void UpdateBoxSize(float contentSize)
    {
        float missing = (1 + ExtraPct) * contentSize - _initialSize;
        float factor = missing <= 0 || _middleSize == 0 ? 0 : missing / _middleSize;
        if (factor > 0 && !StretchTexture)
        {
            factor = MathF.Ceiling(factor - Tolerance);
            if (MiddlePiece.Find<Renderer>()?.Material is { } material)
                material.SetTiling(mainTexture, material.GetTextureScale(mainTexture) with { X = factor }, material.GetTextureOffset(mainTexture));
        }
        MiddlePiece.LocalScale = MiddlePiece.LocalScale with { X = factor };
        (IsExpendingRight ? RightPiece : LeftPiece).Position = ExpendAnchor.Position;
    }
}
