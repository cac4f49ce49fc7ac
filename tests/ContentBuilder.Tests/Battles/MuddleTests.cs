namespace Zorv.ContentBuilder.Tests.Battles;

/// <summary>Where two mechanisms meet, neither one's own test looks.</summary>
[Collection("design tables")]
public class MuddleTests
{
    [Fact]
    public void Whatever_meets_in_a_battle_leaves_it_sound() =>
        Assert.All(Enumerable.Range(1, 60), static seed => Assert.Null(Muddle.Fight(seed)));
}
