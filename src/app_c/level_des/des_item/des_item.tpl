<div w-class="item">
    <div w-class="badge">
        <img src="{{'level' + it.id}}" w-class="picture" />
        <span w-class="name">{{it.nickname}}</span>
    </div>
    <div class="column" w-class="facts">
        <span w-class="fact">{{'建设完成度:' + it.bulidCompletion + '%'}}</span>
        <span w-class="fact">{{'学期总成绩:' + it.achievement}}</span>
        <span w-class="fact gain">{{'学校加成:' + it.des}}</span>
    </div>
</div>
