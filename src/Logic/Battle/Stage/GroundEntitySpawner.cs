using System.Collections;

namespace Zorv.Battles;

/// <summary>Brings in what the stage's spawn points describe.</summary>
public sealed class GroundEntitySpawner(Battle battle)
{
    /// <summary>In the current section.</summary>
    public List<SpawnPointBase> FindSpawnPointByCommandId(string? commandId) =>
        battle.Ground.Stage.CurMapSection?.AllEnemySpawnPoints.FindAll(point => point.CommandIdList.Contains(commandId!)) ?? [];

    /// <summary>One after another, `interval` milliseconds apart.</summary>
    public void SpawnEntityByCommandID(string? commandId, long interval, Action<Character>? action)
    {
        var points = FindSpawnPointByCommandId(commandId);
        for (var i = 0; i < points.Count; i++)
            SpawnEntity(points[i], i * interval, action);
    }

    public void SpawnEntity(SpawnPointBase point, long interval, Action<Character>? action)
    {
        var setting = MakeSpawnCharacterSetting(point);
        CoroutineManager.Instance.StartCoroutine(CoSpawn(interval + setting.Delay, setting, point, action));
    }

    /// <summary>Never inside the call: at the earliest in the next frame.</summary>
    private IEnumerator CoSpawn(float delay, SpawnCharacterSetting setting, SpawnPointBase point, Action<Character>? action)
    {
        yield return delay > 0 ? new WaitForSeconds(delay * 0.001f) : WaitForPreUpdate.Next;
        // Due in the very frame in which the battle was won, it would stand there as an enemy that is left.
        if (battle.GameState == BattleLogicState.Finished)
            yield break;
        var isAgain = point.Spawned;
        point.Spawned = true;
        var row = DataManager.Need<CharacterData>().GetCharacterData(setting.TemplateId!);
        if (row.SquadType == SquadType.Support)
        {
            battle.SpawnSupporterByGroundPoint(setting, row.IsNPC);
            yield break;
        }
        if (battle.SpawnCharacterByGroundPoint(setting, row.IsNPC) is not Character character)
            yield break;
        // The first of each point is counted from the start, and a wave counts its own.
        if (isAgain && action is null && !row.IsNPC)
        {
            battle.TotalEnemyCount++;
            battle.RemainEnemyCount++;
        }
        action?.Invoke(character);
    }

    public SpawnCharacterSetting MakeSpawnCharacterSetting(SpawnPointBase point)
    {
        var data = GetSpawnData(point);
        return new SpawnCharacterSetting
        {
            Delay = (point as RandomSpawnPoint)?.Delay ?? 0,
            TemplateId = data.SpawnTemplateId,
            AIId = data.AIId,
            AIGroupId = point.SpawnAIGroupId,
            ConditionIds = point.SpawnConditionIdList,
            CommandIds = point.SpawnCommandIdList,
            Position = point.Position,
            Direction = point.Direction,
            Height = point.PositionHeight,
            AppearAction = data.AppearAction,
            MovePoints = point.MovePoints,
            SkillLevel = data.SkillLevel,
        };
    }

    public SpawnData GetSpawnData(SpawnPointBase? point) => point switch
    {
        SpawnPoint single => single.SpawnData,
        RandomSpawnPoint random => CalcSpawnData(random),
        _ => default,
    };

    /// <summary>The first entry has one draw more than its weight, the last one less: with weights 1 and 1 it always wins.</summary>
    public SpawnData CalcSpawnData(RandomSpawnPoint point)
    {
        if (point.SpawnList is not { Count: > 0 } entries)
            return default;
        long total = 0;
        foreach (var entry in entries)
            total += entry.RandomAmount;
        long rest = battle.PseudoRandom.Next(0, unchecked((int)total));
        foreach (var entry in entries)
        {
            rest -= entry.RandomAmount;
            if (rest < 1)
                return entry.SpawnData;
        }
        return default;
    }
}
