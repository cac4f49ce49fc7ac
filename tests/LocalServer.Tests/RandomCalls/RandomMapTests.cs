/*
 * Plays campaign maps, one for each seed, and compares what each fight starts with against what
 * the map has recorded for the team. RandomWalk draws a map, readies the guest's save and mirrors
 * its students and teams into the shared ZorvAccount. FindFault then enters the map and plays turn
 * after turn, with logins and heals between them. Meet fights a battle headless and notes in
 * `fault` the first student who lacks a card or whose health differs, which ends the walk.
 */
using Zorv.ContentBuilder;
using Zorv.Roads.Tests;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// From fight to fight on a map, students keep their health and their cards. Here random teams play the campaign's maps, are healed on the
/// way, and come back after a break. By hand: `-explicit only -class "*RandomMapTests"`; ZORV_SEED and ZORV_COUNT take other maps, or more.
/// </summary>
[Collection(Zorv.Engine.Testing.World.Collection)]
public sealed class RandomMapTests : IDisposable
{
    public RandomMapTests() => SampleBattle.LoadTables();

    public void Dispose() => ZorvAccount.Instance.Initialize();

    [Fact(Explicit = true)]
    public void Nobody_is_sent_without_what_she_had()
    {
        // The name is sought inside the word, so `map` plays the maps, while `roads` returns here
        // and passes with nothing played.
        if (!"maps".Contains(TroubleShare.Named, StringComparison.OrdinalIgnoreCase))
            return;
        var share = new TroubleShare();
        foreach (var seed in Enumerable.Range(RandomCallTests.Setting("ZORV_SEED", 1), RandomCallTests.Setting("ZORV_COUNT", 200))
            .Where(share.Holds))
        {
            using var walk = new RandomWalk(seed);
            if (walk.FindFault() is string fault)
                share.Tell("a map", $"  seed {seed}, {walk.Stage.UniqueId}: {fault}");
        }
        share.End();
    }

    private sealed class RandomWalk : MapWalk, IDisposable
    {
        /// <summary>In hundredths of a percent.</summary>
        private const int Rounding = 5;

        private readonly Guest guest = MapTests.Ready();
        private readonly Random random;
        private string? fault;

        public RandomWalk(int seed)
        {
            // Map, levels, breaks and battle seeds are drawn from this one generator, so a draw
            // that is added or moved changes what a reported seed plays.
            random = new(seed);
            var campaign = DataManager.Need<CampaignData>();
            var maps = campaign.GetAllStage().Select(row => campaign.GetStageInfo(row.Id)).OfType<CampaignStageInfo>()
                .Where(static stage => stage.ContentType == ContentType.CampaignMainStage).ToList();
            Stage = maps[random.Next(maps.Count)];
            guest.Do(call =>
            {
                call.Change(Books.Stages).Histories.AddRange(maps.Select(static map => new CampaignStageHistoryDB
                {
                    StageUniqueId = map.UniqueId,
                    ClearTurnRecord = 1,
                    FirstClearRewardReceive = DateTime.UnixEpoch,
                }));
                // Next(10) gives 0 to 9, so a recommended level of 20 makes students of level 20
                // to 29.
                foreach (var student in call.Change(Books.Characters))
                    student.Level = (int)Stage.RecommandLevel + random.Next(10);
            });
            // The account is one for the whole process, so it starts over before this guest's
            // students and teams go in.
            ZorvAccount.Instance.Initialize();
            foreach (var student in guest.Students)
                ZorvAccount.Instance.CharacterInventory.Add(student);
            foreach (var team in guest.Ask<EchelonListResponse>(new EchelonListRequest()).EchelonDBs!)
                ZorvAccount.Instance.EchelonInfo.Sync(team);
        }

        public string? FindFault()
        {
            Enter().Deploy(Stage.MaxEchelonCount > 1 ? [1, 2] : [1]).Confirm();
            // The fault is looked at between turns only, so a turn in which one is found is still
            // played to its end.
            while (End == null && fault == null)
            {
                if (random.Next(4) == 0)
                {
                    guest.LogIn();
                    Confirm();
                }
                Heal();
                PlayTurn();
            }
            return fault;
        }

        /// <summary>As many as the day allows.</summary>
        private void Heal()
        {
            // Where is lazy, so each student is asked about right before her request, after those
            // before her were sent. The answers are not looked at.
            foreach (var (team, unit) in Save.EchelonInfos)
                foreach (var student in unit.HpInfos!.Keys.Where(id => CampaignService.CanStarategyMapHeal(Save, team, id)))
                    guest.Refusal(new CampaignHealRequest
                    {
                        CampaignStageUniqueId = Stage.UniqueId,
                        EchelonIndex = team,
                        CharacterServerId = student,
                    });
            Confirm();
        }

        protected override T Ask<T>(RequestPacket request) => guest.Ask<T>(request);

        protected override BattleSummary Meet(HexaUnit team, HexaUnit enemy)
        {
            var setting = BattleSettingFactory.CreateAdventure(Stage, team, enemy);
            setting.RandomSeed = random.Next();
            var run = new HeadlessBattle(setting);
            run.Start();
            var cards = run.Battle.PlayerGroup.PlayerSkillCardManager;
            // Checked after Start and before the first Step, when no card has been played yet.
            foreach (var student in setting.LeftTeam!.Starters.Concat(setting.LeftTeam.Supporters))
                if (!cards.Deck.Exists(card => card.CharacterId == student.HeroId))
                    fault ??= $"{student.HeroId} has no card in fight {Fights}";
            run.Input.SetAutoUse(true);
            while (!run.IsOver)
                run.Step();
            var summary = run.Battle.BattleSummary;
            // With a rounding of 5, 7312 against 7317 passes and against 7318 is a fault. `??=`
            // keeps the first one found, so a missing card from above isn't overwritten.
            foreach (var student in summary.Group01Summary!.Heroes)
                if (Math.Abs(student.HPRateBefore - team.HpInfos![student.ServerId]) > Rounding)
                    fault ??= $"{student.HeroId} had {team.HpInfos[student.ServerId]}, and has {student.HPRateBefore} in fight {Fights}";
            Hand = cards.CreateSkillCardHand();
            return summary;
        }

        public void Dispose() => guest.Dispose();
    }
}
