/*
 * Lets the stage script kill characters, give or take statuses and immunities, force them idle, or
 * change how the player's group checks targets. The work is done within Execute, with no routine
 * left running. Initialize must come first: it sets the event through which SelectCharacters
 * reaches the battle, and the ids that the killing command looks for.
 */
using Newtonsoft.Json;

namespace Zorv.Battles;

// Commands that change the state of characters.

public sealed class GroundCommandCharacterDie : GroundCommand
{
    public List<string>? CharacterCommandIdList;
    public List<string>? CharacterSpawnTemplateIdList;

    [JsonIgnore]
    public List<long> CharacterIdList = [];

    public override void Initialize(GroundEvent e)
    {
        base.Initialize(e);
        // Template ids are resolved to character ids once, so that IsChosen compares numbers only.
        CharacterIdList = (CharacterSpawnTemplateIdList ?? []).ConvertAll(id => DataManager.Need<CharacterData>().GetCharacterData(id).Id);
    }

    /// <summary>Characters that can lie dying do so first.</summary>
    public override void Execute(Battle battle)
    {
        base.Execute(battle);
        foreach (var character in battle.AllAliveCharacters.FindAll(IsChosen))
            character.AddStatus(character.DyingEnabled
                ? new StatusParams(HeroStatus.Dying, BattleService.MilliSecondToLogicFrame(ConstData.CombatData.DyingTime), character,
                    false)
                : new StatusParams(HeroStatus.Dead, int.MaxValue, character, false));
    }

    /// <summary>
    /// Either list is enough. CommandID plays no part here, unlike in the commands that use
    /// SelectCharacters.
    /// </summary>
    private bool IsChosen(Character character) =>
        CharacterIdList.Contains(character.CharacterId)
        || CharacterCommandIdList is List<string> ids && character.CommandIdList?.Exists(ids.Contains) == true;
}

public sealed class GroundCommandSetStatus : GroundCommand
{
    public HeroStatus heroStatus;
    public bool isAdd;

    public override void Execute(Battle battle)
    {
        // The longest duration there is, so in practice the status stays until something removes
        // it.
        foreach (var character in SelectCharacters())
            if (isAdd)
                character.AddStatus(new StatusParams(heroStatus, int.MaxValue, false));
            else
                character.RemoveStatus(heroStatus);
    }
}

/// <summary>Takes away the status that the immunity guards against, before it is given.</summary>
public sealed class GroundCommandSetStatusImmune : GroundCommand
{
    public HeroStatus heroStatus;
    public bool isAdd;

    public override void Execute(Battle battle)
    {
        foreach (var character in SelectCharacters())
        {
            if (!isAdd)
            {
                // Ends the immunity only; a status that it pushed out earlier isn't given back.
                character.RemoveStatus(heroStatus);
                continue;
            }
            var (isValid, blocked) = StatusProcessor.IsValidImmuneTargetStatus(heroStatus);
            if (isValid && blocked != HeroStatus.None)
                Release(character, blocked);
            character.AddStatus(new StatusParams(heroStatus, int.MaxValue, false));
        }
    }

    /// <summary>
    /// These two statuses leave traces elsewhere, a flag on the character and a target held by its
    /// group. Removing the status alone would leave both in force.
    /// </summary>
    private static void Release(Character character, HeroStatus status)
    {
        character.RemoveStatus(status);
        if (status == HeroStatus.ForcedIdle)
            character.IsForceIdle = false;
        else if (status == HeroStatus.ConcentratedTarget)
            character.CharacterGroup.ReleaseConcentratedTarget(character);
    }
}

public sealed class GroundCommandForceIdle : GroundCommand
{
    public bool IsForceIdleOn;

    public override void Execute(Battle battle)
    {
        // Immune characters are passed over both ways, so switching off doesn't touch their flag
        // either.
        foreach (var character in SelectCharacters())
            if (!character.HasStatusImmune(HeroStatus.ForcedIdle))
                character.IsForceIdle = IsForceIdleOn;
    }
}

public sealed class GroundCommandSkipUntargetableCheckInMove : GroundCommand
{
    public bool Skip;

    public override void Execute(Battle battle)
    {
        // Set before base.Execute, so that the presentation already finds the new value.
        battle.PlayerGroup.SkipUntargetableTargetCheckInMove = Skip;
        base.Execute(battle);
    }
}
