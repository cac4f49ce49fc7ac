/*
 * Switches its whole object on only for a raid or world raid, with every part inside hidden at
 * first; the two wave displays turn themselves back on when they are refreshed.
 */
namespace Zorv.Screens;

/// <summary>What only raids show: their waves, the room's code, and each member's damage to the boss.</summary>
public sealed class UIBattleRaidSet : Behaviour
{
    [Bind(Optional = true)] public SceneObject? RaidCodeParent;

    [Bind(Optional = true)] public UIDamageMeter? DamageMeter { get; private set; }

    [Bind(Optional = true)] public UIBattleWaveDisplay? WaveDisplay { get; private set; }

    [Bind(Optional = true)] public UIBattleWaveCountDisplay? WaveCountDisplay { get; private set; }

    public void Initialize()
    {
        // With no battle task, or none that holds a battle, the pattern fails and the set stays
        // hidden.
        var isRaid = TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle is Battle battle && (battle.IsRaid || battle.IsWorldRaid);
        Utility.SetActive(DamageMeter, false);
        Utility.SetActive(RaidCodeParent, false);
        SceneObject.SetActive(isRaid);
        Utility.SetActive(WaveDisplay, false);
        Utility.SetActive(WaveCountDisplay, false);
    }
}
