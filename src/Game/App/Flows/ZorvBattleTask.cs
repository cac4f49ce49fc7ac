using System.Collections;

namespace Zorv.App;

/// <summary>The one way into a battle and out of it. So far it only knows the battle that runs.</summary>
public sealed class ZorvBattleTask : ITask
{
    public BattleSceneHandler? Handler { get; set; }

    public Battle? Battle => Handler.Alive() ? Handler.Battle : null;

    /// <summary>Out of the battle that runs, if one does.</summary>
    public IEnumerator CoUnloadBattle(bool releaseTask)
    {
        yield break;
    }

    public void Initialize()
    {
    }

    public void Release()
    {
    }
}
