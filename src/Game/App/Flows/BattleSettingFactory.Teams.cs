/*
 * Holds the steps that the builders share: beginning a setting, making its two sides and filling a
 * team with fighters. Begin has to come first, since it puts in the ground that CreateSide reads
 * back from the setting. The left team starts in CreateSide and is then filled, either from an
 * echelon through AddMembers and FindMember or from the lists of a lent team. SetSides stores it
 * and makes a right side to which no fighters are added here.
 */
namespace Zorv.App;

public static partial class BattleSettingFactory
{
    private const string PlayerTeamName = "Team01";
    private const string EnemyTeamName = "Team02";

    private static GroundExcel GroundOf(long groundId) => DataManager.Need<GroundData>().Get(groundId);

    private static BattleSetting Begin(BattleTypes battleType, GroundExcel ground, long stageId, long durationInMilliseconds,
        int groundStage = 0)
    {
        var setting = new BattleSetting
        {
            BattleType = battleType,
            RandomSeed = Player.Current.Time.Millisecond,
            StageId = stageId,
            BattleDurationInFrame = BattleService.MilliSecondToLogicFrame(durationInMilliseconds),
        };
        setting.InitGround(ground, groundStage);
        return setting;
    }

    private static void SetSides(BattleSetting setting, TeamSetting left, long rightTeamId, string rightTeamName = EnemyTeamName)
    {
        setting.LeftTeam = left;
        setting.RightTeam = CreateSide(setting, GroupTag.Group02, rightTeamId, rightTeamName);
    }

    private static TeamSetting CreateSide(BattleSetting setting, GroupTag tag, long teamId, string name)
    {
        var ground = GroundOf(setting.GroundUniqueId);
        var team = new TeamSetting
        {
            GroupTag = tag,
            TeamId = teamId,
            TeamName = name,
            StatCorrection = TeamSettingFactory.CreateStatCorrection(ground, isPlayer: tag == GroupTag.Group01),
            HandCount = (int)ConstData.CombatData.SkillHandCount,
        };
        // A right side made here gets no formation key; a battle restored from text gets one for
        // both sides.
        if (tag == GroupTag.Group01)
            team.InitFormationKey(ground.FormationGroupId);
        return team;
    }

    /// <summary>
    /// The throw covers the lent team alone, because ?? binds tighter than the conditional; what
    /// GetEchelon returns for the player's own number is passed on as it is.
    /// </summary>
    private static EchelonObject FindEchelon(EchelonType echelonType, long echelonNumber, bool isFixed) =>
        !isFixed ? Account.EchelonInfo.GetEchelon(echelonType, echelonNumber)
        : Account.EchelonInfo.GetFixedEchelon(echelonNumber)
        ?? throw new KeyNotFoundException($"The stage has no team {echelonNumber} to lend.");

    /// <summary>
    /// The health in hpInfos is kept by server id as raw basis points. If it is null, AddMembers
    /// lets no starter in, so the loop below has nothing to look up.
    /// </summary>
    private static TeamSetting CreateCampaignTeam(BattleSetting setting, EchelonObject echelon, long teamId,
        IReadOnlyDictionary<long, long>? hpInfos, int remainTSS)
    {
        var team = CreateSide(setting, GroupTag.Group01, teamId, PlayerTeamName);
        team.EchelonNumber = (int)(echelon.DB?.EchelonNumber ?? 0);
        AddMembers(team, echelon, hpInfos, assists: null);
        // A starter here has passed the health check in AddMembers and carries the server id it
        // was found under, so its entry exists.
        foreach (var hero in team.Starters)
            hero.InitialHPRate = new BasisPoint(hpInfos![hero.ServerId]);
        SetTSS(team, echelon);
        team.RemainTSSCount = remainTSS;
        return team;
    }

    /// <summary>
    /// Unlike CreateCampaignTeam, it sets neither EchelonNumber nor InitialHPRate, and the uses of
    /// the support unit come from that unit's row instead of the caller.
    /// </summary>
    private static TeamSetting CreateTeamByEchelon(BattleSetting setting, EchelonObject echelon, long teamId)
    {
        var team = CreateSide(setting, GroupTag.Group01, teamId, PlayerTeamName);
        AddMembers(team, echelon, AtFullHealth(echelon), assists: null);
        SetTSS(team, echelon);
        if (team.TacticalSupportSystemSetting is HeroSetting unit)
            team.RemainTSSCount = (int)DataManager.Need<CharacterData>().GetTacticSupportSystem(unit.HeroId).NumberOfUses;
        return team;
    }

    /// <summary>
    /// Empty slots are dropped and repeats merged, because ToDictionary throws on a repeated key:
    /// slots 7, 0, 7, 9 give entries for 7 and 9.
    /// </summary>
    private static Dictionary<long, long> AtFullHealth(EchelonObject echelon) =>
        echelon.MainServerId.Where(static id => id != 0).Distinct().ToDictionary(static id => id, static _ => BasisPoint.One.RawValue);

    /// <summary>Members without health noted, or with none left, stay out; so does one that the account doesn't know any more.</summary>
    private static void AddMembers(TeamSetting team, EchelonObject echelon, IReadOnlyDictionary<long, long>? hpInfos,
        IReadOnlyCollection<AssistCharacterDB>? assists)
    {
        team.LeaderCharacterServerId = echelon.LeaderServerId;
        team.SkillCardMulliganCharacterIds = EchelonDBService.GenerateMulliganCharacterIdList(echelon.DB ?? new(), assists);
        // The slot number becomes the LineIndex, so gaps survive: slots 5, 0, 8 put fighters at 0
        // and 2.
        for (var i = 0; i < echelon.MainServerId.Length; i++)
        {
            var id = echelon.MainServerId[i];
            // Health is checked before the lookup, so a fallen member isn't searched for or logged
            // as lost. A null hpInfos counts as no health.
            if (id == 0 || hpInfos?.GetValueOrDefault(id) is not > 0
                || FindMember(echelon, id, SquadType.Main, assists) is not HeroSetting hero)
                continue;
            hero.Line = FormationLine.Students;
            hero.LineIndex = i;
            team.AddStarter(hero);
        }
        // Supporters need no health entry, and one that isn't found reaches AddSupporter as null.
        foreach (var id in echelon.SupportServerId)
            if (id != 0)
                team.AddSupporter(FindMember(echelon, id, SquadType.Support, assists));
    }

    /// <summary>The player's own, one that the stage lends, or one that is borrowed from another player.</summary>
    private static HeroSetting? FindMember(EchelonObject echelon, long serverId, SquadType squad,
        IReadOnlyCollection<AssistCharacterDB>? assists)
    {
        // This lookup goes first, so a borrowed character is taken just when it finds nothing.
        if (Account.CharacterInventory.FindInInventoryOrGetFixedCharacter(serverId, echelon.FixedEchelonId, squad) is CharacterObject own)
        {
            var hero = own.ToBattleSetting();
            hero.ServerId = serverId;
            return hero;
        }
        // Null assists rule out borrowing altogether; an empty list still permits it, but then
        // there is no record to attach.
        if (assists != null && Account.ClanAssistInventory.FindAssist(serverId) is CharacterObject borrowed)
        {
            if (assists.FirstOrDefault(assist => assist.AssistCharacterServerId == serverId) is AssistCharacterDB record)
                borrowed.SetAssistCharacterDB(record);
            return borrowed.GetAssistHeroBattleSetting();
        }
        Log.Warning($"Character {serverId} of the team {echelon.EchelonEntityId} is lost: her place stays empty.");
        return null;
    }

    private static void SetTSS(TeamSetting team, EchelonObject echelon)
    {
        if (Account.TSSInventory.Find(echelon.TacticSupportServerId)?.ToBattleSetting() is not HeroSetting unit)
            return;
        unit.Line = FormationLine.TSS;
        unit.LineIndex = 0;
        team.TacticalSupportSystemSetting = unit;
        SetTSSSkill(team);
    }

    /// <summary>What a unit can do is not stored with the team.</summary>
    private static void SetTSSSkill(TeamSetting team)
    {
        // The var pattern matches in any case and serves to name the data for the lines below. A
        // unit without a row leaves the skill group and level untouched.
        if (team.TacticalSupportSystemSetting is not HeroSetting unit || DataManager.Need<CharacterData>() is var characters
            && !characters.HasTSSExcel(unit.HeroId))
            return;
        team.TSSSkillGroupId = characters.GetTacticSupportSystem(unit.HeroId).SummonSkilllGroupId;
        team.TSSSkillLevel = 1;
    }

    /// <summary>A team that a stage lends, whomever the player owns. It has no id of its own.</summary>
    private static TeamSetting CreateFixedTeam(BattleSetting setting, long fixedEchelonId, int echelonNumber)
    {
        var lent = Account.FixedEchelonSetting;
        var team = CreateSide(setting, GroupTag.Group01, 0, PlayerTeamName);
        team.LeaderCharacterServerId = lent.FixedEchelonSettingMainLeaderIDs[fixedEchelonId];
        team.EchelonNumber = echelonNumber;
        // An empty slot is skipped but still counted, so the fighters after it keep their places.
        foreach (var (i, character) in lent.FixedEchelonMainCharacterObjects[fixedEchelonId].Index())
        {
            if (character?.ToFixedEchelonCharacterBattleSetting() is not HeroSetting hero)
                continue;
            hero.Line = FormationLine.Students;
            hero.LineIndex = i;
            team.AddStarter(hero);
        }
        foreach (var character in lent.FixedEchelonSupportCharacterObjects[fixedEchelonId])
            team.AddSupporter(character?.ToFixedEchelonCharacterBattleSetting());
        return team;
    }
}
