/*
 * Sets up an account with one student and a few belongings, and checks when the red dots of
 * RedDotService light up. Begin provides the student, gold and account level; Own and OwnPiece add
 * items and equipment. Since the account is a static singleton, it is emptied before and after
 * each test, and the shared collection keeps these tests from running beside others that use the
 * tables.
 */
using Zorv.Accounts;
using Zorv.Tables;
using Zorv.Ui;

namespace Zorv.ContentBuilder.Tests;

/// <summary>Whether a student can grow, in the sample world.</summary>
[Collection("design tables")]
public sealed class BadgeTests : IDisposable
{
    private const long Ren = 10001;

    private static ZorvAccount Account => ZorvAccount.Instance;

    public BadgeTests()
    {
        SampleBattle.LoadTables();
        Account.Initialize();
    }

    /// <summary>
    /// Begin fills the currency cache, so it is taken out again here along with the rest of the
    /// account.
    /// </summary>
    public void Dispose()
    {
        Account.Initialize();
        Account.CurrencyInfo.DBCache = null;
    }

    /// <summary>The account's level is the highest that a student can have.</summary>
    private static CharacterObject Begin(int stars, int level = 5, long gold = 0)
    {
        // The account's level is set both in the currency record and in AccountInfo, and the two
        // have to agree. At the default student level of 5 no level-up is open, which leaves the
        // other reasons for a dot to be tested alone.
        Account.CurrencyInfo.DBCache = new AccountCurrencyDB(new Dictionary<CurrencyTypes, long> { [CurrencyTypes.Gold] = gold },
            new Dictionary<CurrencyTypes, DateTime>())
        { AccountLevel = 5 };
        Account.AccountInfo.Level = 5;
        Account.CharacterInventory.Add(CharacterDBFactory.Create(1, Ren, stars, level, 0, 1, 0, 1, 1, 1, 1, 1, false, false, false,
            [0, 0, 0]));
        return Account.CharacterInventory.Find(1)!;
    }

    /// <summary>
    /// Server ids are derived from the item's id, so different items do not collide: item 10
    /// becomes 1010.
    /// </summary>
    private static void Own(long item, long count, bool isLocked = false) =>
        Account.ItemInventory.Add(new ItemDB { ServerId = 1000 + item, UniqueId = item, StackCount = count, IsLocked = isLocked });

    private static void OwnPiece(long id) =>
        Account.EquipmentInventory.Add(new EquipmentDB { ServerId = 5000 + id, UniqueId = id, StackCount = 1, Level = 1, Tier = 1 });

    [Fact]
    public void A_student_who_needs_what_nobody_has_shows_no_dot()
    {
        Assert.False(RedDotService.IsCharacterRedDotOn(Begin(stars: 4)));
        Assert.False(RedDotService.IsLobbyCharacterRedDotOn());
    }

    [Fact]
    public void Reports_raise_who_is_below_the_account()
    {
        // One level below the account, the student still needs a report, item 10. The last check
        // begins a student at level 5 while the report is still owned: the account's level is then
        // the bar.
        var ren = Begin(stars: 4, level: 4);
        Assert.False(RedDotService.CanCharacterLevelUp(ren));
        Own(10, 1);
        Assert.True(RedDotService.IsCharacterRedDotOn(ren) && RedDotService.IsLobbyCharacterRedDotOn());
        Assert.False(RedDotService.CanCharacterLevelUp(Begin(stars: 4)));
    }

    [Fact]
    public void A_piece_that_nobody_wears_fits_an_open_slot()
    {
        // Piece 2000 comes first and lights nothing, which shows that owning some piece is not
        // enough; piece 1000 fits slot 0.
        var ren = Begin(stars: 4);
        OwnPiece(2000);
        Assert.False(RedDotService.IsCharacterRedDotOn(ren));
        OwnPiece(1000);
        Assert.True(RedDotService.CanEquip(ren, 0) && RedDotService.IsCharacterRedDotOn(ren));
    }

    /// <summary>
    /// The first row has exactly enough, so both amounts are inclusive limits. Each other row
    /// breaks one condition: a memory short, a coin short, or the memories locked.
    /// </summary>
    [Theory]
    [InlineData(200, 30000, false, true)]
    [InlineData(199, 30000, false, false)]
    [InlineData(200, 29999, false, false)]
    [InlineData(200, 30000, true, false)]
    public void Another_star_is_paid_with_free_memories_and_gold(long memories, long gold, bool isLocked, bool canRise)
    {
        var ren = Begin(stars: 3, gold: gold);
        // The memories are an item with the same id as the student.
        Own(Ren, memories, isLocked);
        Assert.Equal(canRise, RedDotService.CanCharacterTranscendence(ren));
        Assert.Equal(canRise, RedDotService.IsLobbyCharacterRedDotOn());
    }

    [Fact]
    public void The_fifth_star_brings_a_weapon()
    {
        Assert.False(RedDotService.CanWeaponMount(Begin(stars: 4)));
        // Five stars light the dot though nothing is owned. Once a weapon is bound to server id 1,
        // the student from Begin, there is none left to mount.
        Assert.True(RedDotService.IsCharacterRedDotOn(Begin(stars: 5)));
        Account.WeaponListInfo.Add(new WeaponDB { UniqueId = Ren, BoundCharacterServerId = 1 });
        Assert.False(RedDotService.CanWeaponMount(Account.CharacterInventory.Find(1)));
    }
}
