namespace Velmora;

public partial class ExtraGuardianSpawner
{
    public void Initialize(eCharacterId characterId) { }
    public void UpdateSpeed() { }
    public void UpdatePosition() { }
}
