<div w-class="row_of_reward" class="row">
    <span class="title" w-class="name">{{it2.reward.name}}</span>
    <img src="{{it2.reward.icon}}" w-class="icon" />
    <span class="number" w-class="count">{{it.num}}</span>
</div>
