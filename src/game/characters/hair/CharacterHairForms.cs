// Hair of the ride, the carousel and the stable.

namespace Velmora;

/// <summary>In a ride the wind blows from a point ahead of the horse, farther away the faster it runs.</summary>
public class InGameCharacterHair : CharacterHair
{
    public static readonly Vector3 BASE_WIND_OFFSET = new(0, 12, 50), WIND_MOVEMENT_FREEDOM = new(6, 1, 2);
    public const float WIND_MOVEMENT_SPEED = 2;

    Vector3 m_WindOrigin, externalAcceleration, randomAcceleration;

    public Vector3 WindOrigin => m_WindOrigin;

    public override string CharacterName => base.CharacterName.Replace(CharacterBehaviour.IN_GAME_ID, "");

    public override void UpdateMovement()
    {
        // No wind until the ride has set its speeds.
        float ratio = FrameUpdateVariables.MaxSpeed > 0 ? FrameUpdateVariables.Speed / FrameUpdateVariables.MaxSpeed : 0;
        var (sin, cos) = MathF.SinCos(WIND_MOVEMENT_SPEED * Time.Now);
        m_WindOrigin = FrameUpdateVariables.CenteredPosition + BASE_WIND_OFFSET * ratio + WIND_MOVEMENT_FREEDOM * new Vector3(cos, sin, cos);
        foreach (var piece in m_HairComponents)
        {
            externalAcceleration = piece.Node.Position - m_WindOrigin;
            randomAcceleration = Rng.InSphere * m_RandomAcceleration * externalAcceleration;
            (piece.Cloth.Wind, piece.Cloth.RandomWind) = (externalAcceleration, randomAcceleration);
        }
    }
}

/// <summary>Carousel hair only sways.</summary>
public class MainMenuCharacterHair : CharacterHair
{
    public const float CLOTH_DAMPING_OVERRIDE = 0.2f;

    public override string CharacterName => base.CharacterName.Replace(CharacterBehaviour.MAIN_MENU_ID, "");

    public override void Initialize(bool enableHairMovement)
    {
        base.Initialize(enableHairMovement);
        foreach (var piece in m_HairComponents)
        {
            piece.Cloth.VelocityScale = 0;
            piece.Cloth.AccelerationScale = 0;
            piece.Cloth.Damping = CLOTH_DAMPING_OVERRIDE;
        }
        UpdateMovement(m_ExternalAcceleration, m_RandomAcceleration);
    }
}

/// <summary>Moves less in the stable, where it is seen up close.</summary>
public class StableCharacterHair : CharacterHair
{
    public const float MAX_DIST_MODIFIER = 0.3f;

    [Stored] public bool m_IgnoreModfier;

    public override string CharacterName => base.CharacterName.Replace(CharacterBehaviour.STABLE_ID, "");

    protected override void AdditionalComponentSetup(CharacterHairComponent hairComponent)
    {
        if (!m_IgnoreModfier) hairComponent.ScaleMaxDistance(MAX_DIST_MODIFIER);
    }

    /// <summary>Stops the simulation but keeps the components: the brush needs their points for its hit test.</summary>
    public override void LowEndAndroidOptimization()
    {
        foreach (var cloth in m_ClothComponents) cloth.Enabled = false;
        m_HairComponents.Clear();
        m_ClothComponents.Clear();
    }
}
